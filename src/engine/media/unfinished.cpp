// Silent stand-ins, so that everything links while sound, movies and pages are being written.
#include "engine/media.h"

namespace engine {
REGISTER(VideoPlayer, Component)
REGISTER(WebView, Component)

namespace Sound {
class SheetData : public Counted {};
struct Player::State {};
struct Feed::State {};
Sheet LoadSheet(const std::string&, const std::string&) { return {}; }
bool Playback::Playing() const { return false; }
float Playback::Seconds() const { return 0; }
void Playback::Stop(float) const {}
void Playback::Pause(bool) const {}
Player::Player() : state_(nullptr) {}
Player::Player(Player&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}
Player& Player::operator=(Player&&) noexcept { return *this; }
Player::~Player() {}
bool Player::SetCue(const Sheet&, std::string_view) { return false; }
bool Player::SetCue(const Sheet&, int) { return false; }
void Player::SetLoop(bool) {}
void Player::SetVolume(float) {}
void Player::SetControl(std::string_view, float) {}
Playback Player::Start() { return {}; }
void Player::Update() {}
void Player::Stop() {}
void Player::Pause(bool) {}
Player::Status Player::GetStatus() const { return Status::Stopped; }
Feed::Feed(Category) : state_(nullptr) {}
Feed::Feed(Feed&&) noexcept : state_(nullptr) {}
Feed::~Feed() {}
void Feed::Push(const float*, int) {}
void Feed::Pause(bool) {}
void SetCategoryVolume(Category, float) {}
void Meter(bool) {}
float Peak(Category, int) { return 0; }
bool Open() { return true; }
void Close() {}
void Advance(double) {}
}  // namespace Sound

void VideoPlayer::Prepare() {}
void VideoPlayer::Play() {}
void VideoPlayer::Pause() {}
void VideoPlayer::Stop() {}
bool VideoPlayer::Playing() const { return false; }
Vec2i VideoPlayer::Size() const { return {}; }
void WebView::SetHeader(std::string, std::string) {}
void WebView::SetMargins(int, int, int, int) {}
void WebView::SetVisible(bool) {}
void WebView::Load(std::string) {}
}  // namespace engine
