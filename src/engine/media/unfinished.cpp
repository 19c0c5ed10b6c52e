// Silent stand-ins, so that everything links while movies and pages are being written.
#include "engine/media.h"

namespace engine {
REGISTER(VideoPlayer, Component)
REGISTER(WebView, Component)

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
