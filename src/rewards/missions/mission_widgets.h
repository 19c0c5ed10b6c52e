#pragma once
#include "rewards/mission_info.h"

// How many rewards wait behind a tab: "Prefabs/Missions/Badge".
class MissionBadge : public Component {
 public:
  static constexpr int BADGE_DEGIT_CHANGE_BORDER = 100;  // from here on it says "99+"
  FIELDS(threeDegitsText, twoDegitsText)

  // Hidden for 0.
  void Set(int clearNum);

 private:
  Ref<Text> threeDegitsText, twoDegitsText;
};

// The banner of one event, or of the beginner's missions; a tap shows its missions.
class MissionEventBannerNode : public Component {
 public:
  FIELDS(banner, time, focusFrm)

  // eventNum: how many banners there are.
  void Show(MissionInfo::Type, std::int64_t eventID, int eventNum, bool isActive);

  void OnClick();

 private:
  Ref<Image> banner;
  Ref<Text> time;  // its parent is the plate below it
  Ref<Object> focusFrm;
};

// The row of banners above the missions of an event.
class MissionEventBanner : public Component {
 public:
  FIELDS(bannerNodeParent, pattern)
  void Show(MissionInfo::Type, const std::vector<std::int64_t>& eventIDList, int chosen);

 private:
  Ref<Rect> bannerNodeParent;
  Ref<Object> pattern;
};

// A plain row with a mission's condition and reward: "Prefabs/Missions/MissionItem".
class MissionItem : public Component {
 public:
  FIELDS(title, reward, challengeOn, challengeOff)

  // Its reward is the item that has the mission's id.
  void SetMissionData(const DB::Mission&, const std::vector<DB::Item*>& items);

 private:
  Ref<Text> title, reward;
  Ref<Object> challengeOn, challengeOff;
};
