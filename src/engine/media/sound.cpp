// The mixer: one function mixes blocks into a bus for each category. The card's thread calls it, or the frame loop
// where no card plays. One mutex guards everything below `mixer`. Files are opened and closed on the main thread,
// outside of it.
#include <opusfile.h>
#include <SDL.h>
#include <unistd.h>
#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <mutex>
#include "engine/media/limiter.h"
#include "engine/media/mixer_watch.h"
#include "engine/media/sheet.h"
#include "engine/media/sound_hold.h"

namespace engine::Sound {
namespace {
constexpr int kRate = 48000, kBlock = 512;
constexpr float kSoon = .02f;  // a ramp that nobody hears as one and that does not click
using Lock = std::lock_guard<std::mutex>;

// ---- waves ----------------------------------------------------------------------------------------------------------
// One wave inside the wave file, for opusfile.
struct Window {
  int file;
  std::int64_t start, size, at = 0;
};

// pread: a file that is cut meanwhile just reads less.
int ReadWindow(void* p, unsigned char* to, int count) {
  auto& w = *static_cast<Window*>(p);
  const auto got = pread(w.file, to, std::size_t(std::clamp<std::int64_t>(w.size - w.at, 0, count)), w.start + w.at);
  if (got > 0) w.at += got;
  return int(got);
}

int SeekWindow(void* p, opus_int64 to, int from) {
  auto& w = *static_cast<Window*>(p);
  to += from == SEEK_CUR ? w.at : from == SEEK_END ? w.size : 0;
  if (to < 0) return -1;
  w.at = to;
  return 0;
}

opus_int64 TellWindow(void* p) { return static_cast<Window*>(p)->at; }

int CloseWindow(void* p) {
  delete static_cast<Window*>(p);
  return 0;
}

constexpr OpusFileCallbacks kWindowCalls{ReadWindow, SeekWindow, TellWindow, CloseWindow};

// One wave of a playback.
struct Voice {
  const Wave* wave = nullptr;
  OggOpusFile* stream = nullptr;                 // freed when the playback is; `over` tells that it has ended
  std::int64_t length = 0, at = 0, decoded = 0;  // frames; decoded: where the stream stands
  bool over = false;
  float loudness = 0, target = 0, step = 1;

  Voice(int file, const Wave& w) : wave(&w) {
    auto* window = new Window{file, w.at, w.size};
    stream = op_open_callbacks(window, &kWindowCalls, nullptr, 0, nullptr);
    if (!stream)
      delete window;
    else
      length = op_pcm_total(stream, -1);
    over = length <= 0;
  }

  Voice(Voice&& o) noexcept : wave(o.wave), stream(std::exchange(o.stream, nullptr)), length(o.length), over(o.over) {}

  ~Voice() {
    if (stream) op_free(stream);
  }

  // Frames that are read into `to`, fewer at the end.
  int Read(float* to, int count, bool loop, bool& damaged) {
    if (decoded != at && op_pcm_seek(stream, at) != 0) at = length;
    int got = 0, empty = 0;
    while (!over && got < count) {
      const int read = at < length ? op_read_float_stereo(stream, to + 2 * got, 2 * (count - got)) : 0;
      if (read > 0) {
        got += read;
        at += read;
        empty = 0;
      } else if (read < 0 && ++empty < 16) {
        damaged = true;  // a hole: what comes after it can still be heard
        if (read != OP_HOLE) at = length;
      } else if (loop && at > 0 && ++empty < 16 && op_pcm_seek(stream, 0) == 0) {
        at = 0;
      } else {
        over = true;
      }
    }
    decoded = at;
    return got;
  }

  // The same where nobody hears it: only the time passes.
  void Skip(int count, bool loop) {
    at += count;
    if (at < length) return;
    at %= length;
    over = !loop;
  }
};

// ---- what runs ------------------------------------------------------------------------------------------------------
struct Play {
  std::uint32_t id = 0;
  Sheet sheet;  // keeps cue and waves alive
  const Cue* cue = nullptr;
  std::vector<Voice> voices;
  std::map<std::string, float> controls;
  std::uint32_t told = 0;  // the player's last change that has reached it
  float volume = 1, level = 1;
  float share = 1;  // of its loudness, where it has begun together with others of its cue
  bool loop = false, paused = false, stopping = false, damaged = false;
  std::int64_t frames = 0;

  // Every change of loudness is a straight line. One that fades out already goes on with that.
  void Aim(float over) {
    if (stopping) return;
    for (auto& v : voices) {
      const auto control = controls.find(v.wave->control);
      v.target =
          cue->volume * volume * level * share * v.wave->Loudness(control == controls.end() ? 0 : control->second);
      v.step = std::fabs(v.target - v.loudness) / std::max(1.f, over * kRate);
    }
  }

  // The shortest of several fades counts.
  void Stop(float over) {
    for (auto& v : voices) {
      const float step = v.loudness / std::max(1.f, over * kRate);
      v.step = stopping ? std::max(v.step, step) : step;
      v.target = 0;
    }
    stopping = true;
    if (paused) id = 0;  // it would fade for ever
  }
};
}  // namespace

struct Feed::State {
  Category category = Category::BGM;
  std::vector<float> samples;
  std::size_t heard = 0;  // samples from the front that have been played
  bool paused = false;
};

struct Mixer {
  std::mutex mutex;
  std::vector<std::unique_ptr<Play>> plays, ended;  // ended: for the main thread to free
  std::vector<Feed::State*> feeds;
  std::uint32_t lastId = 0;
  float volume[3] = {1, 1, 1}, heard[3] = {1, 1, 1};
  bool meter = false;
  float peaks[3][2][2] = {};  // category, channel, the last two blocks
  Limiter limiter;
  bool held = false;
  float gate = 1;  // 0 while nothing is heard because it is held
  SDL_AudioDeviceID card = 0;
  double owed = 0;

  Play* Find(std::uint32_t id) {
    for (auto& p : plays)
      if (p->id == id) return id ? p.get() : nullptr;
    return nullptr;
  }

  void Mix(float* out, int count);
  void MixPlay(Play&, float* bus, int count);
  void ShareAmongTwins(const Cue&);
  void DropEnded();
  void Free();
};

static Mixer mixer;

void Mixer::MixPlay(Play& p, float* bus, int count) {
  if (p.paused) return;
  float buffer[2 * kBlock];
  bool alive = false, audible = false;
  for (auto& v : p.voices) {
    if (v.over) continue;
    if (bus) {
      const int got = v.Read(buffer, count, p.loop, p.damaged);
      for (int i = 0; i < got; ++i) {
        v.loudness += std::clamp(v.target - v.loudness, -v.step, v.step);
        bus[2 * i] += buffer[2 * i] * v.loudness;
        bus[2 * i + 1] += buffer[2 * i + 1] * v.loudness;
      }
    } else {
      v.Skip(count, p.loop);
      v.loudness += std::clamp(v.target - v.loudness, -v.step * float(count), v.step * float(count));
    }
    alive |= !v.over;
    audible |= v.loudness > 0;
  }
  p.frames += count;
  if (!alive || (p.stopping && !audible)) p.id = 0;
}

// Without `out` nobody listens: time passes and nothing is decoded, which is what lets a test play a minute in a
// second.
void Mixer::Mix(float* out, int count) {
  float buses[3][2 * kBlock] = {};
  for (auto& p : plays) MixPlay(*p, out ? buses[int(p->cue->category)] : nullptr, count);
  DropEnded();
  for (auto* f : feeds) {
    if (f->paused) continue;
    const std::size_t n = std::min(f->samples.size() - f->heard, std::size_t(2 * count));
    for (std::size_t i = 0; i < n; ++i) buses[int(f->category)][i] += f->samples[f->heard + i];
    f->heard += n;
  }
  if (!out) return;

  std::fill(out, out + 2 * count, 0.f);
  for (int c = 0; c < 3; ++c) {
    const float step = (volume[c] - heard[c]) / float(count);
    float gain = heard[c], peak[2] = {};
    for (int i = 0; i < count; ++i) {
      gain += step;
      for (int side = 0; side < 2; ++side) {
        const float x = buses[c][2 * i + side];
        peak[side] = std::max(peak[side], std::fabs(x));
        out[2 * i + side] += x * gain;
      }
    }
    heard[c] = volume[c];
    for (int side = 0; side < 2; ++side) peaks[c][side][1] = std::exchange(peaks[c][side][0], peak[side]);
  }
  limiter.Apply({out, std::size_t(2 * count)});
}

// Five bars that begin to count in one frame would add up, sample by sample, to one sound five times as loud.
void Mixer::ShareAmongTwins(const Cue& cue) {
  const auto isTwin = [&cue](auto& p) { return p->cue == &cue && p->frames == 0 && !p->stopping; };
  const auto twins = std::ranges::count_if(plays, isTwin);
  for (auto& p : plays) {
    if (!isTwin(p)) continue;
    p->share = 1 / float(twins);
    p->Aim(0);
    for (auto& v : p->voices) v.loudness = v.target;
  }
}

void Mixer::DropEnded() {
  for (auto& p : plays)
    if (!p->id) ended.push_back(std::move(p));
  std::erase(plays, nullptr);
}

// Main thread.
void Mixer::Free() {
  std::vector<std::unique_ptr<Play>> gone;
  {
    Lock lock(mutex);
    gone.swap(ended);
  }
  for (auto& p : gone)
    if (p->damaged) Log::Error("sound " + p->cue->name + " of " + p->sheet->name + " is damaged");
}

namespace {
void Render(float* out, int frames) {
  Lock lock(mixer.mutex);
  const float before = std::exchange(mixer.gate, mixer.held ? 0.f : 1.f), step = (mixer.gate - before) / float(frames);
  if (before + mixer.gate == 0) {
    std::fill(out, out + 2 * frames, 0.f);
    return;
  }
  for (int i = 0; i < frames; i += kBlock) mixer.Mix(out + 2 * i, std::min(kBlock, frames - i));
  if (step != 0)
    for (int i = 0; i < 2 * frames; ++i) out[i] *= before + step * float(i / 2);
}

// Asking for a card where there is none makes the sound library print half a screen of errors.
bool CardLikely() {
  if (std::getenv("SDL_AUDIODRIVER") || std::getenv("PULSE_SERVER")) return true;
  const char* session = std::getenv("XDG_RUNTIME_DIR");
  if (session && (access((std::string(session) + "/pulse/native").c_str(), F_OK) == 0 ||
                  access((std::string(session) + "/pipewire-0").c_str(), F_OK) == 0))
    return true;
  return access("/dev/snd/timer", F_OK) == 0;
}

// Loop::Reset ends what plays and forgets the volumes.
struct ThisRunsSettings {
  ~ThisRunsSettings() {
    {
      Lock lock(mixer.mutex);
      for (auto& p : mixer.plays) p->id = 0;
      mixer.DropEnded();
      for (float& v : mixer.volume) v = 1;
      mixer.meter = mixer.held = false;
      mixer.owed = 0;
    }
    mixer.Free();
  }
};

Lasting<ThisRunsSettings> thisRun;

void OnFrame() { Advance(Clock::unscaledDelta); }

const Loop::Hook onFrame(Phase::Input, &OnFrame);
}  // namespace

bool Open() {
  if (mixer.card) return true;
  if (!CardLikely() || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
  SDL_AudioSpec want{};
  want.freq = kRate;
  want.format = AUDIO_F32SYS;
  want.channels = 2;
  want.samples = 1024;
  want.callback = [](void*, Uint8* to, int bytes) {
    Render(reinterpret_cast<float*>(to), bytes / int(2 * sizeof(float)));
  };
  mixer.card = SDL_OpenAudioDevice(nullptr, 0, &want, nullptr, 0);
  if (mixer.card)
    SDL_PauseAudioDevice(mixer.card, 0);
  else
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return mixer.card != 0;
}

void Close() {
  if (!mixer.card) return;
  SDL_CloseAudioDevice(mixer.card);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  mixer.card = 0;
}

void Advance(double seconds) {
  if (!mixer.card && !mixer.held) {
    Lock lock(mixer.mutex);
    float unheard[2 * kBlock];
    for (mixer.owed += seconds * kRate; mixer.owed >= kBlock; mixer.owed -= kBlock)
      mixer.Mix(mixer.meter ? unheard : nullptr, kBlock);
  }
  mixer.Free();
}

void Hold(bool on) {
  (void)*thisRun;
  Lock lock(mixer.mutex);
  mixer.held = on;
}

void SetCategoryVolume(Category c, float volume) {
  (void)*thisRun;
  Lock lock(mixer.mutex);
  mixer.volume[int(c)] = std::clamp(volume, 0.f, 1.f);
}

float CategoryVolume(Category category) {
  Lock lock(mixer.mutex);
  return mixer.volume[int(category)];
}

std::vector<Sounding> NowPlaying() {
  Lock lock(mixer.mutex);
  std::vector<Sounding> all;
  for (auto& p : mixer.plays) {
    if (p->stopping) continue;
    float loudness = 0;
    for (auto& v : p->voices) loudness += v.target;
    all.push_back({p->cue->name, p->cue->category, p->loop, float(p->frames) / kRate, loudness});
  }
  return all;
}

void Meter(bool on) {
  (void)*thisRun;
  Lock lock(mixer.mutex);
  mixer.meter = on;
  std::fill(&mixer.peaks[0][0][0], &mixer.peaks[0][0][0] + sizeof mixer.peaks / sizeof(float), 0.f);
}

float Peak(Category c, int channel) {
  Lock lock(mixer.mutex);
  return mixer.meter ? std::max(mixer.peaks[int(c)][channel & 1][0], mixer.peaks[int(c)][channel & 1][1]) : 0;
}

// ---- playbacks ------------------------------------------------------------------------------------------------------
bool Playback::Playing() const {
  Lock lock(mixer.mutex);
  auto* p = mixer.Find(id_);
  return p && !p->stopping;
}

float Playback::Seconds() const {
  Lock lock(mixer.mutex);
  auto* p = mixer.Find(id_);
  return p ? float(p->frames) / kRate : 0;
}

void Playback::Stop(float fade) const {
  Lock lock(mixer.mutex);
  if (auto* p = mixer.Find(id_)) p->Stop(fade);
}

void Playback::Pause(bool on) const {
  Lock lock(mixer.mutex);
  if (auto* p = mixer.Find(id_)) p->paused = on;
}

// ---- players --------------------------------------------------------------------------------------------------------
struct Player::State {
  struct Control {
    float value;
    std::uint32_t change;
  };

  Sheet sheet;
  const Cue* cue = nullptr;
  bool loop = false, started = false;
  float volume = 1;
  std::map<std::string, Control> controls;
  std::uint32_t changes = 0;  // counts SetControl, so that Update never undoes what a cue has set since
  std::vector<Playback> running;
};

Player::Player() : state_(new State) {}

Player::Player(Player&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}

Player& Player::operator=(Player&& o) noexcept {
  std::swap(state_, o.state_);
  return *this;
}

Player::~Player() {
  if (state_) Stop();
  delete state_;
}

bool Player::SetCue(const Sheet& sheet, int index) {
  state_->sheet = sheet;
  state_->cue =
      sheet && index >= 0 && std::size_t(index) < sheet->cues.size() ? &sheet->cues[std::size_t(index)] : nullptr;
  return state_->cue;
}

bool Player::SetCue(const Sheet& sheet, std::string_view name) {
  int index = -1;
  if (sheet)
    for (std::size_t i = 0; i < sheet->cues.size() && index < 0; ++i)
      if (sheet->cues[i].name == name) index = int(i);
  return SetCue(sheet, index);
}

void Player::SetLoop(bool on) { state_->loop = on; }

void Player::SetVolume(float v) { state_->volume = std::clamp(v, 0.f, 4.f); }

void Player::SetControl(std::string_view name, float value) {
  state_->controls[std::string(name)] = {value, ++state_->changes};
}

Playback Player::Start() {
  Playback ticket;
  State& s = *state_;
  if (!s.cue) return ticket;
  (void)*thisRun;
  s.started = true;
  auto p = std::make_unique<Play>();
  p->sheet = s.sheet;
  p->cue = s.cue;
  p->loop = s.loop || s.cue->loop;
  p->volume = s.volume;
  p->told = s.changes;
  for (auto& [name, control] : s.controls) p->controls[name] = control.value;
  for (auto& wave : s.cue->waves) {
    if (!wave.size) continue;
    Voice voice(s.sheet->file, wave);
    if (voice.over)
      p->damaged = true;
    else
      p->voices.push_back(std::move(voice));
  }

  Lock lock(mixer.mutex);
  for (auto& action : s.cue->actions) {
    for (auto& other : mixer.plays) {
      if (action.category >= 0 && action.category != int(other->cue->category)) continue;
      if (action.kind == Action::Kind::Stop) other->Stop(action.over);
      if (action.kind == Action::Kind::Level) other->level = action.value;
      if (action.kind == Action::Kind::Control) other->controls[action.control] = action.value;
      other->Aim(action.over);
    }
  }
  std::erase_if(s.running, [](Playback t) { return !mixer.Find(t.id_); });
  if (p->voices.empty()) {
    if (p->damaged) mixer.ended.push_back(std::move(p));
    return ticket;
  }
  ticket.id_ = p->id = ++mixer.lastId;
  s.running.push_back(ticket);
  mixer.plays.push_back(std::move(p));
  mixer.ShareAmongTwins(*s.cue);
  return ticket;
}

void Player::Update() {
  Lock lock(mixer.mutex);
  for (Playback ticket : state_->running) {
    auto* p = mixer.Find(ticket.id_);
    if (!p || (p->told == state_->changes && p->volume == state_->volume)) continue;
    for (auto& [name, control] : state_->controls)
      if (control.change > p->told) p->controls[name] = control.value;
    p->told = state_->changes;
    p->volume = state_->volume;
    p->Aim(kSoon);
  }
}

void Player::Stop() {
  for (auto& ticket : state_->running) ticket.Stop();
  state_->running.clear();
  state_->started = false;
}

void Player::Pause(bool on) {
  for (auto& ticket : state_->running) ticket.Pause(on);
}

Player::Status Player::GetStatus() const {
  for (auto& ticket : state_->running)
    if (ticket.Playing()) return Status::Playing;
  return state_->started ? Status::Ended : Status::Stopped;
}

// ---- feeds ----------------------------------------------------------------------------------------------------------
Feed::Feed(Category c) : state_(new State) {
  state_->category = c;
  Lock lock(mixer.mutex);
  mixer.feeds.push_back(state_);
}

Feed::Feed(Feed&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}

Feed::~Feed() {
  if (!state_) return;
  {
    Lock lock(mixer.mutex);
    std::erase(mixer.feeds, state_);
  }
  delete state_;
}

void Feed::Push(const float* stereo48k, int frames) {
  Lock lock(mixer.mutex);
  auto& s = *state_;
  s.samples.erase(s.samples.begin(), s.samples.begin() + std::ptrdiff_t(std::exchange(s.heard, 0)));
  // Four seconds: a damaged movie may bring hours of sound at once.
  const std::size_t room = std::size_t(2 * 4 * kRate);
  if (s.samples.size() < room) s.samples.insert(s.samples.end(), stereo48k, stereo48k + 2 * std::max(frames, 0));
}

void Feed::Pause(bool on) {
  Lock lock(mixer.mutex);
  state_->paused = on;
}
}  // namespace engine::Sound
