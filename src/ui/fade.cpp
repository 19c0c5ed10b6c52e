#include "ui/fade.h"

#include <algorithm>

#include "app/game_const.h"

REGISTER(Fade, Component, FadeIn, FadeOut)

void Fade::Initialize(Ref<Object> object, FADE_TYPE fadeType, bool isDestroy, float fadeSpeed) {
  m_image = object->Get<Image>();
  m_canvasGroup = object->Get<Group>();
  m_fadeType = fadeType;
  m_isDestroy = isDestroy;
  m_fadeSpeed = fadeSpeed;
}

void Fade::FadeIn() { Begin(0, 1); }

void Fade::FadeOut() { Begin(1, 0); }

void Fade::Begin(float from, float to) {
  if (m_fadeType == FADE_TYPE::CANVAS_ALPHA ? !m_canvasGroup : !m_image) return;
  running_.Stop();  // two in opposite directions would never end
  running_ = StartTask(Run(from, to));
}

Task Fade::Run(float from, float to) {
  m_isEnd = false;
  m_fadeCnt = from;
  while (m_fadeCnt != to) {
    m_fadeCnt = std::clamp(m_fadeCnt + (to - from) * m_fadeSpeed, 0.f, 1.f);
    Apply();
    co_await Seconds(Common::Global::m_fs);
  }
  m_isEnd = true;
  if (m_isDestroy) Destroy(GetObject());
}

void Fade::Apply() {
  const float part = m_fadeCnt;
  switch (m_fadeType) {
    case FADE_TYPE::IMAGE_BLACK: m_image->colour = {part, part, part, 1}; break;
    case FADE_TYPE::IMAGE_ALPHA: m_image->colour = {1, 1, 1, part}; break;
    case FADE_TYPE::IMAGE_MATERIAL:
      if (m_image->material) m_image->material->Set("_Range", part);
      break;
    case FADE_TYPE::CANVAS_ALPHA: m_canvasGroup->opacity = part; break;
  }
}
