#pragma once
#include <string>
#include "audio.h"

// A recipe: a text that is played, NAME.tune or a block "sound NAME" of effects.txt. Comments begin with "# ".
//
//   include theme.tune                reads that file first: layers and variations share one tune
//   tempo 132                         also, each on a line of its own: beats (a bar), swing (later off-beats, in
//                                     beats), hall (echo in seconds)
//   loop                              goes round for ever, its echo lies under its beginning. Without it the sound
//                                     ends, plus "tail" seconds
//   loud -18                          LUFS; "top -3" is the highest peak in dB
//   form A A2 B A2 C+2                sections in their order; +2 plays one two semitones higher
//   chords A: F F/A Bb Bdim7 Gm7,C7   one a bar, with a comma two; without "A:" for every section
//   line tune A: | c5 - f5 | …        notes that instruments may play by name
//
//   inst flute gm 73 mix=-3 …         General MIDI program (bank:program for variations), or "drums KIT", or an
//                                     oscillator: sine triangle saw square noise, with attack decay, drop glide
//                                     (semitones above, gone after seconds), cut to (low pass in Hz, from and to),
//                                     ratio index (a partner that bends it), vib. Noise is coloured by its note
//     mix        loudness beside the others in dB. vol: plain factor, for short sounds
//     pan        -1..1. room: echo. wide: many players
//     sing       swells and trembles on long notes. hold: the part of a note that sounds
//     pedal      1: its notes ring until the harmony changes
//     near       note around which chord tones lie: each takes its nearest place, so chords flow into each other
//     low high   filters in Hz. late: seconds between the notes of a chord
//
//   flute A B: | c5 - e5 . | 1 3+4 |  a bar is divided evenly. - holds, . rests, + joins, ! accent, ? soft.
//                                     1 2 3 4 tones of the chord, 0 its bass, ' up and , down an octave.
//                                     A short part repeats
//   kit | k h s h |                   drums are letters: k K kicks, s snare, x stick, p clap, h f o hi-hat closed,
//                                     foot, open, t m u toms, c z crash, splash, r b ride, bell, j tambourine,
//                                     a maraca, i g triangle open, muted, v cabasa, q claves, w wood, n cowbell
//   flute *: =tune'                   plays that line, here an octave higher
//   note bell 0 .2 c6+e6 .7           for short sounds: when, how long, notes, strength
//   run harp 0 .05 .3 c5 e5 . g5      one after the other: from when, in what steps, how long
//
// "NAME+3" plays all of it three semitones higher.
Stereo Play(const std::string& folder, const std::string& recipe, const std::string& soundfont);

// The notes that it would play, one a line: start, length, instrument, key, strength, chord tones. For checks and piano
// rolls.
std::string Notes(const std::string& folder, const std::string& recipe);
