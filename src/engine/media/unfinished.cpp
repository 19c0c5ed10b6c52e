// Silent stand-ins, so that everything links while pages are being written.
#include "engine/media.h"

namespace engine {
REGISTER(WebView, Component)

void WebView::SetHeader(std::string, std::string) {}
void WebView::SetMargins(int, int, int, int) {}
void WebView::SetVisible(bool) {}
void WebView::Load(std::string) {}
}  // namespace engine
