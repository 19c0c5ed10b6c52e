#pragma once
#include "rewards/results/receives_result_single_popup.h"
class BaseScrollControllerLayout;

// Popup ReceivesResultMultiple: several things of the present box or of missions, a line each.
class ReceivesResultMultiplePopup : public Component {
 public:
  FIELDS(titleIcon, messages, missionText, presentBoxText, missionDuplicationErrorText, presentBoxReceiveText,
         presentBoxErrorText, presentBoxSingleErrorText, presentBoxSingleErrorReceiveErrorText,
         presentBoxSingleErrorDuplicationErrorText, timeAttractionText, scroll)

  // For PRESENT_BOX, MISSION and CAN_NOT_RECEIVE.
  void Open(ReceivesResultSinglePopup::Type, std::vector<Utility::BaseItemData>, bool isDiscardDress,
            bool cantReceiveExist);

  // After Open: a part of it passed a holding limit.
  void TellOfPresentBox();

  // Presents that stay in the box.
  void OpenCanNotReceive(std::vector<Utility::BaseItemData>);

  // Without a sentence.
  void OpenLimitBreakItems(std::vector<Utility::BaseItemData>);

  void OpenTimeAttraction(Ref<CommonAreaScene>, const API::StockResult&);

  // The rows, and their lines.
  std::vector<Utility::BaseItemData> things;
  std::vector<std::string> ReceiveTextArray;

 private:
  void OpenPresentBox(std::vector<Utility::BaseItemData>, bool isDiscardDress, bool cantReceiveExist);
  void OpenMission(std::vector<Utility::BaseItemData>, bool isDiscardDress);

  // The list, with one of the messages above it or none.
  void ShowList(std::vector<Utility::BaseItemData>, Ref<Object> message, bool celebrate);

  Ref<Object> titleIcon;  // confetti
  Ref<Object> messages;   // its children are alternatives
  Ref<Object> missionText, presentBoxText, missionDuplicationErrorText, presentBoxReceiveText, presentBoxErrorText;
  Ref<Object> presentBoxSingleErrorText;  // holds the next two
  Ref<Object> presentBoxSingleErrorReceiveErrorText, presentBoxSingleErrorDuplicationErrorText;
  Ref<Text> timeAttractionText;
  Ref<BaseScrollControllerLayout> scroll;
};

// Popup ReceivesResultMultipleEvent: several things of events, draws, limit breaks and the park, a row each.
class ReceivesResultMultipleEventPopup : public Component {
 public:
  FIELDS(titleText, messages, timeAttractionText, maxLimitBreakReward, eventPointText, Detail1Text, scroll)

  // Decorations for cards at their last limit break.
  void MaxLimitBreakReword(std::vector<Utility::BaseItemData>);

  void OpenEventBattleReward(std::vector<Utility::BaseItemData>, int eventPoint);

  // Costumes that came with drawn cards.
  void ScoutDress(std::vector<Utility::BaseItemData>);

  void OpenTimeAttraction(Ref<CommonAreaScene>, const API::StockResult&);

  // The one thing that the tutorial gives.
  void TutorialOpenTimeAttraction(Ref<CommonAreaScene>);

  std::vector<Utility::BaseItemData> ReciveItemData;

 private:
  void ShowList(std::vector<Utility::BaseItemData>, std::string title, Ref<Object> message);
  void ShowStock(Ref<CommonAreaScene>, std::vector<Utility::BaseItemData>);

  Ref<Text> titleText;
  Ref<Object> messages;  // its children are alternatives
  Ref<Text> timeAttractionText, Detail1Text;
  Ref<Object> maxLimitBreakReward;
  Ref<Text> eventPointText;  // its parent is the message
  Ref<BaseScrollControllerLayout> scroll;
};
