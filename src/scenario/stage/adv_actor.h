#pragma once
// The simple form of a character: flat parts named "mien1", "mien1eye", "mien1mouth", "pose2", "effect3".
#include "app/engine.h"

namespace Common {
// One layer of a drawing that was exported as a picture for each.
struct psd2png {
  std::string fileName;  // "chr_mien1_eye.png" becomes the part "mien1eye", "chr_pose2_base.png" "pose2"
  int x = 0, y = 0, w = 0, h = 0;
};
}  // namespace Common

namespace AdvEngine {
// Something that its owner steps once a frame.
class AdvBase {
 public:
  enum class state { START, INIT, IDLE, END };

  virtual ~AdvBase() = default;
  virtual void DoUpdate() = 0;

  state m_state = state::START;
};

// Shows and hides the parts of such a character, and lets it blink.
class AdvActor : public AdvBase {
 public:
  struct ActorParts {
    Ref<Object> m_gameObject;
    std::string m_objctName;
    void SetParts(Ref<Object> object, std::string name);
  };

  void Initialize();
  void DoUpdate() override;

  // With open eyes and a closed mouth.
  void ChangeMien(int no);

  void ChangePose(int no);
  void ChangeEffect(int no);
  void ChangeOpenEye(bool isOpen);
  void ChangeOpenMouth(bool isOpen);

  // None: no part has exactly this name.
  Ref<Object> GetPartsGameObject(const std::string& name) const;

  void SetAlpha(float alpha);

  std::vector<ActorParts> m_actorPartsList;
  Ref<Object> m_gameObject;
  Vec3 m_basePosition, m_position;
  std::string m_charName, m_actorName;
  int m_mienNo = 0, m_poseNo = 0, m_effectNo = 0;
  bool m_isEyeOpen = true;
  int m_EyeCnt = 0;  // updates until the eyes open or close

 private:
  void ShowParts(const std::string& kind, int no);
  void Blink();
};

// Builds such a character from its layers, the last one at the back. Each call returns the new root, named objName.
namespace Psd2PngAdv {
using Layers = std::vector<Common::psd2png>;

// From the built-in pictures below objPath + objName.
Ref<Object> CreateActor(const Layers&, const std::string& objPath, const std::string& objName);

// From the built-in atlas, a folder of pictures: objPath + lower-case objName + "sa".
Ref<Object> CreateActorFromSpriteAtlas(const Layers&, const std::string& objPath, const std::string& objName);

// From the bundle objPath + lower-case objName that ships with the program.
Ref<Object> CreateActorFromAsetBundle(const Layers&, const std::string& objPath, const std::string& objName);

// From the atlas in the shipped bundle of the atlas's name; without the bundle the root stays empty.
Ref<Object> CreateActorFromAsetBundleSpriteAtlas(const Layers&, const std::string& objPath, const std::string& objName);
}  // namespace Psd2PngAdv
}  // namespace AdvEngine
