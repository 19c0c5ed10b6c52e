#pragma once
#include "net/item_manager.h"
class CommonAreaScene;
class CommonCardS;

namespace API {
struct StockResult;
}

// Popup ReceivesResultSingle: one thing was received, refused or discarded.
class ReceivesResultSinglePopup : public Component {
 public:
  // Where it comes from; that decides on title and sentence.
  MEMBER_ENUM(Type, PRESENT_BOX, MISSION, STORY_POPUP, HERO_ROAD, SCOUT_RESULT_GET_BONUS, SCOUT_RESULT_GET_COSTUME,
              DISCARD_DRESS, CAN_NOT_RECEIVE, BATTLE_CHALLENGE_POPUP, EVENT_BATTLE, LIMIT_BREAK)
  FIELDS(cardS, commonThum, itemNameText, decoNameText, limitItemNameText, limitItemLimitText, cardNickNameText,
         cardHeroNameText, costumeNameText, costumeNickNameText, costumeHeroNameText, storyNameText,
         missionRewardDetailGo, presentReceivedText, presentReceivedErrorText, presentErrorReceiveErrorText,
         presentBoxText, costumeDiscardText, costumeReceiveText, storyRewardDetailGo, heroRoadGo, scoutBonusGo,
         challengeCompleteGo, eventRewardPointText, eventStoryRewardText, timeAttractionRewardText, commonTitleText,
         commonTitleErrorText, storyRewardTitleText, scoutBonusTitleText, costumeTitleText, completeTitleText,
         eventRewardTitleText, titleIcon, blockGroups)

  // cantReceiveExist: other presents had to stay in the box. eventPoint: those that earned an event's reward.
  void Open(Type, const Utility::BaseItemData&, bool discardDress = false, bool cantReceiveExist = false,
            int eventPoint = 0);

  // After Open: a part of it passed a holding limit.
  void TellOfPresentBox() { Show(presentBoxText); }

  // The first thing of a time attraction's stock.
  void OpenTimeAttraction(Ref<CommonAreaScene>, const API::StockResult&);

 private:
  void HideAllBlocks();

  // Shows it, and the blocks that it lies in.
  void Show(Ref<Object> part);

  void Show(Ref<Text> part);
  void Show(Ref<Text> part, std::string text);
  void ShowTitleAndDetail(Type, const Utility::BaseItemData&, bool discardDress, int eventPoint);
  void ShowPicture(const Utility::BaseItemData&);
  void ShowName(const Utility::BaseItemData&);

  Ref<CommonCardS> cardS;
  Ref<Image> commonThum;  // its child "NumText" counts decorations

  Ref<Text> itemNameText, decoNameText, storyNameText;
  Ref<Text> limitItemNameText, limitItemLimitText;
  Ref<Text> cardNickNameText, cardHeroNameText;
  Ref<Text> costumeNameText, costumeNickNameText, costumeHeroNameText;

  Ref<Object> missionRewardDetailGo, storyRewardDetailGo, heroRoadGo, scoutBonusGo, challengeCompleteGo;
  Ref<Text> presentReceivedText, presentReceivedErrorText, presentErrorReceiveErrorText;
  Ref<Text> presentBoxText, costumeDiscardText, costumeReceiveText;
  Ref<Text> eventRewardPointText, eventStoryRewardText, timeAttractionRewardText;

  Ref<Text> commonTitleText, commonTitleErrorText, storyRewardTitleText, scoutBonusTitleText, costumeTitleText,
      completeTitleText, eventRewardTitleText;
  Ref<Object> titleIcon;  // rays and confetti: there is something to celebrate

  std::vector<Ref<Object>> blockGroups;  // their children are alternatives: titles, names, details
  std::string presentSentence_;          // of presentReceivedText, as the template has it
};
