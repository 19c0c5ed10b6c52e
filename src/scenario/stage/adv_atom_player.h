#pragma once
#include "app/engine.h"

namespace AdvEngine {
// A sound as an object: it plays its cue when it appears, follows the scenario's volumes, and goes when the cue ends.
class AdvAtomPlayer : public Component {
 public:
  MEMBER_ENUM(KIND, BGM, SE, Voice)
  MEMBER_ENUM(STATE, Stop, Play, FadeOut)
  FIELDS(m_kind, m_cueSheetName, m_cueName, m_loop)

  // In place of the markup's values; before its first frame.
  void Initialize(KIND kind, std::string cueSheetName, std::string cueName, bool loop);

  // Removes its object, at once or after a short fade.
  void Stop(bool isFade);

  STATE m_state = STATE::Stop;
  float m_volume = 1;

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  void Begin();
  void SetVolume(float volume);
  float ScenarioVolume() const;
  Task FadeAway();

  KIND m_kind = KIND::BGM;
  std::string m_cueSheetName, m_cueName;
  bool m_loop = false;
  Sound::Player source;
};
}  // namespace AdvEngine
