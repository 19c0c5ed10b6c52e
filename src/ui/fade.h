#pragma once
#include "app/engine.h"

// Fades an image or a group in fixed steps.
class Fade : public Component {
 public:
  // From black to its colours; by its opacity; by its material's "_Range"; by the group's opacity.
  MEMBER_ENUM(FADE_TYPE, IMAGE_BLACK, IMAGE_ALPHA, IMAGE_MATERIAL, CANVAS_ALPHA)
  FIELDS(m_fadeType, m_fadeCnt, m_image, m_canvasGroup, m_isDestroy, m_fadeSpeed, m_isEnd)
  FADE_TYPE m_fadeType = FADE_TYPE::IMAGE_BLACK;
  float m_fadeCnt = 0;  // 0 to 1
  Ref<Image> m_image;
  Ref<Group> m_canvasGroup;
  bool m_isDestroy = false;  // its object goes when a fade has ended
  float m_fadeSpeed = 0;     // of one step
  bool m_isEnd = false;

  // Takes the image and the group of that object.
  void Initialize(Ref<Object> object, FADE_TYPE fadeType, bool isDestroy, float fadeSpeed);

  // Nothing happens when what they would fade is missing.
  void FadeIn();
  void FadeOut();

 private:
  void Begin(float from, float to);
  Task Run(float from, float to);
  void Apply();

  TaskHandle running_;
};
