#pragma once
#include <string>
#include "audio.h"

// How somebody babbles: a friendly sing-song in the rhythm of a Japanese text, half understood.
struct Voice {
  int id = 0;
  float pitch = 220;  // Hz, the middle of the melody
  float size = 1;     // 1 a young man, 1.25 a child, .88 a giant: all resonances move with it
  float pace = 1;
  float lilt = 4;                 // semitones up and down
  float breath = .1f, rough = 0;  // air and gravel in the voice
  std::string habit;              // the little word that this person puts everywhere; {habit} in a text
};

// Romaji; "," a short rest, "~" a longer vowel, "!" loud and high, "?" rises. Capitals shout.
Mono Speak(const Voice&, const std::string& text);
