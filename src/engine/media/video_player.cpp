// Plays a movie into a texture. Whatever is wrong with a movie, it is over then: who waits for its events needs no way
// out of their own.
#include <fcntl.h>
#include <unistd.h>
#include <chrono>
#include <memory>
#include <optional>
#include <vector>
#include "engine/data.h"
#include "engine/data/addresses.h"
#include "engine/media.h"
#include "engine/media/movie.h"

namespace engine {
REGISTER(VideoPlayer, Component)

namespace {
using Wall = std::chrono::steady_clock;
// Seconds of wall time without anything new: counted in game time, a fast test would give up good movies.
constexpr double kPatience = 10;

double Since(Wall::time_point then) { return std::chrono::duration<double>(Wall::now() - then).count(); }

bool IsWeb(const std::string& url) { return url.starts_with("http://") || url.starts_with("https://"); }

// A movie from the web, in a file without a name: it goes when the last player lets go of it, also after a crash.
struct Download {
  std::string url;
  Transfer transfer;
  float progress = -1;
  Wall::time_point news = Wall::now();
  int file = -1;
  std::string error;

  explicit Download(std::string from) : url(std::move(from)) {
    path_ = Paths::Cache() + "/.movie-" + NewId();
    transfer = Http::Send({.url = url, .file = path_});
  }

  ~Download() {
    if (file >= 0)
      close(file);
    else
      unlink(path_.c_str());  // it may have come since the last look
  }

  bool Done() {
    if (file >= 0 || !error.empty()) return true;
    if (transfer.Done()) {
      if (transfer.Good()) {
        file = open(path_.c_str(), O_RDONLY | O_CLOEXEC);
        unlink(path_.c_str());
      }
      if (file < 0) error = transfer.Error().empty() ? "status " + std::to_string(transfer.Status()) : transfer.Error();
    } else if (transfer.Progress() != progress) {
      progress = transfer.Progress();
      news = Wall::now();
    } else if (Since(news) > kPatience) {
      error = "nothing new arrives";
    }
    if (!error.empty()) transfer = {};
    return file >= 0 || !error.empty();
  }

  std::string Path() const { return "/proc/self/fd/" + std::to_string(file); }

 private:
  std::string path_;
};
}  // namespace

struct VideoPlayer::State {
  VideoPlayer& player;
  std::string opened;                  // the url that is prepared
  std::unique_ptr<Download> download;  // kept for the next time
  std::unique_ptr<Movie> movie;
  std::optional<Sound::Feed> feed;
  std::string error;
  Vec2i size;
  // begun: playing, and its picture is shown.
  bool announce = false, open = false, playing = false, begun = false, over = false;
  double clock = 0;
  Wall::time_point news;

  static inline std::vector<State*> all;

  explicit State(VideoPlayer& p) : player(p) { all.push_back(this); }

  ~State() { std::erase(all, this); }

  void Open() {
    Close();
    opened = player.url;
    open = true;
    news = Wall::now();
    if (!player.target) player.target = new Texture;
    if (!IsWeb(opened)) {
      const bool named = opened.starts_with("file://");
      movie = std::make_unique<Movie>(named ? opened.substr(7) : opened, player.loop, player.sound);
    } else if (!download || download->url != opened || !download->error.empty()) {
      download = std::make_unique<Download>(opened);
    }
  }

  void Close() {
    movie = nullptr;
    feed.reset();
    error.clear();
    announce = open = playing = begun = over = false;
    clock = 0;
  }

  void Show(Movie::Picture picture) {
    if (player.target) player.target->Set(size, picture.rgba.data());
    if (player.sound && !picture.sound.empty()) {
      if (!feed) feed.emplace(Sound::Category::BGM);
      feed->Push(picture.sound.data(), int(picture.sound.size() / 2));
    }
    movie->GiveBack(std::move(picture));
  }

  void Break(std::string why) {
    Log::Error("movie " + (IsWeb(opened) ? Http::Shortened(opened) : opened) + ": " + why);
    error = std::move(why);
    movie = nullptr;
  }

  void Advance();
  void ShowWhatIsDue(Movie::Glance now);
  static void AdvanceAll();
  static inline const Loop::Hook eachFrame{Phase::Tasks, &AdvanceAll};
};

void VideoPlayer::State::Advance() {
  if (open && player.url != opened) Close();
  if (!open || over) return;
  const bool runs = playing && player.Running();
  if (feed) feed->Pause(!runs);

  if (!movie && error.empty()) {  // a movie from the web begins when all of it is here
    if (!download->Done()) return;
    if (download->file < 0)
      Break(download->error);
    else
      movie = std::make_unique<Movie>(download->Path(), player.loop, player.sound);
    news = Wall::now();
  }
  Movie::Glance now{true, true, {16, 9}, 0};
  if (movie) {
    movie->SetLoop(player.loop);
    if (Loop::Stepped() && (runs || !size.x)) movie->Wait(kPatience);
    now = movie->Look();
    if (const auto why = now.ended ? movie->Error() : ""; !why.empty())
      Break(why);
    else if (now.known || now.next < Movie::kNoPicture)
      size = now.size;
    else if (Since(news) > kPatience)
      Break("no picture comes");
    else
      return;
  }
  if (announce) {
    announce = false;
    if (!movie)
      size = {16, 9};
    else if (now.next <= clock)
      Show(movie->Take());  // a movie at rest shows how it begins
    return player.prepared();
  }
  if (!runs) {
    news = Wall::now();
    return;
  }
  if (!movie || now.ended) {
    if (!std::exchange(begun, true)) return;
    over = true;
    playing = begun = false;
    return player.loopPoint();
  }
  if (now.next == Movie::kNoPicture) {  // the clock waits for a late picture
    if (Since(news) > kPatience) Break("no picture comes");
    return;
  }
  news = Wall::now();
  if (std::exchange(begun, true)) clock += double(Clock::unscaledDelta);
  ShowWhatIsDue(now);
}

// Pictures whose time has passed are left out; their sound is not.
void VideoPlayer::State::ShowWhatIsDue(Movie::Glance now) {
  bool newRound = false;
  std::optional<Movie::Picture> due;
  for (; now.next <= clock; now = movie->Look()) {
    auto picture = movie->Take();
    newRound |= picture.newRound;
    if (Loop::Stepped()) movie->Wait(kPatience);
    if (due) {
      picture.sound.insert(picture.sound.begin(), due->sound.begin(), due->sound.end());
      movie->GiveBack(std::move(*due));
    }
    due = std::move(picture);
  }
  if (newRound && !player.loop) {  // it was told so after the next round had begun
    over = true;
    playing = begun = false;
  } else if (due) {
    Show(std::move(*due));
  }
  if (newRound) player.loopPoint();
}

void VideoPlayer::State::AdvanceAll() {
  std::vector<Ref<VideoPlayer>> players;  // an event may make and end players
  for (auto* state : all) players.push_back(state->player);
  for (auto& player : players)
    if (player) player->state_->Advance();
}

VideoPlayer::State& VideoPlayer::Own() {
  if (!state_) state_ = new State(*this);
  return *state_;
}

VideoPlayer::~VideoPlayer() { delete state_; }

void VideoPlayer::Prepare() {
  Own().Open();
  state_->size = {};
  state_->announce = true;
}

void VideoPlayer::Play() {
  auto& s = Own();
  if (!s.open || s.over || s.opened != url) s.Open();
  s.playing = true;
}

void VideoPlayer::Pause() {
  if (state_) state_->playing = state_->begun = false;
}

void VideoPlayer::Stop() {
  if (state_) state_->Close();
}

bool VideoPlayer::Playing() const {
  return state_ && state_->begun && state_->playing && state_->opened == url && Running();
}

Vec2i VideoPlayer::Size() const { return state_ ? state_->size : Vec2i(); }
}  // namespace engine
