#pragma once
// The list of an attraction's levels.
#include "app/engine.h"
#include "net/records/events.h"

namespace EventArea {
class EventAreaLvListScrollView;
class EventAttractionView;

// What opening a level costs, written over its row.
class EventAreaLvListNodeOpenCondition : public Component {
 public:
  FIELDS(_itemRawImages, _itemNumTexts)

  // Also shows it.
  void Initialize(const std::string& levelOpenItemJson);
  void SetActive(bool isActive);

  const std::vector<LevelOpenItemRecord>& GetLevelOpenItemInfos() const { return _levelOpenItemInfos; }

 private:
  std::vector<Ref<Image>> _itemRawImages;  // each lies in a cell of its own
  std::vector<Ref<Text>> _itemNumTexts;
  std::vector<LevelOpenItemRecord> _levelOpenItemInfos;
};

// One level: open, and then it can be selected; the next to be opened; or locked.
class EventAreaLvListNode : public Component {
 public:
  FIELDS(_baseImage, _labelImage, _baseSprites, _labelSprites, _baseColor, _lvText, _seletFrameObject,
         _settingFrameObject, _baseMaskImage, _LockIconObject, _chargePointText, _itemRawImages, _itemDropNumTexts,
         _openCondition)

  // levelOpenItem: its price, which stands in the row of the level below.
  void Initialize(Ref<EventAttractionView> view, Ref<EventAreaLvListScrollView> list,
                  const DB::EventAttractionLevel& levelRow, std::string levelOpenItem);

  // Whether the attraction runs at it.
  void SetSetting(bool isSetting);
  void SetSelect(bool isSelect);

  // Its look while so many levels are open.
  void SetData(int maxLv);
  void SetActive(bool isActive);

  int GetLv() const { return _lv; }

  void OnSelectButton();

  // Opens it, unless the event has ended.
  void UpdatelvOpen();
  Task SendApiLevelUp();

 private:
  void SetRewardItemInfo(const std::vector<const DB::EventAttractionLevelRewardItem*>& rewardItems);

  Ref<Image> _baseImage, _labelImage;
  std::vector<Shared<Picture>> _baseSprites, _labelSprites;  // not selected, selected; like the colours
  std::vector<Colour> _baseColor;
  Ref<Text> _lvText, _chargePointText;
  Ref<Object> _seletFrameObject, _settingFrameObject, _LockIconObject;
  Ref<Image> _baseMaskImage;
  std::vector<Ref<Image>> _itemRawImages;  // each lies in a cell of its own
  std::vector<Ref<Text>> _itemDropNumTexts;
  Ref<EventAreaLvListNodeOpenCondition> _openCondition;

  Ref<EventAttractionView> _eventAttractionView;
  Ref<EventAreaLvListScrollView> _list;
  std::string _levelOpenItem;
  int _lv = 0;
  bool _isOpen = false, _isCanOpen = false;
};

// All of them, with the button that makes the selected one the attraction's level.
class EventAreaLvListScrollView : public Component {
 public:
  FIELDS(scrollRect, _content, _nodebase, _changeButton, _buttonOnObject, _buttonOffObject)

  Callback<void()> levelOpened;

  // Nothing is selected then. updateSetLvCallback: the attraction runs at another level now, chosen or just opened.
  void Initialize(Ref<EventAttractionView> attractionView, Callback<void()> updateSetLvCallback);
  void ResetScroll();

  // From its rows. None: nothing is selected.
  void OnSelectCallback(Ref<EventAreaLvListNode> node);
  void OnLevelOpened();

  void OnChangeButton();
  Task SendApiSetLevel();

 private:
  void FillNodes();

  // Which levels are open and which is set, as the data store has it.
  void ShowProgress();

  Ref<ScrollView> scrollRect;
  Ref<Object> _content, _nodebase;
  Ref<Button> _changeButton;
  Ref<Object> _buttonOnObject, _buttonOffObject;

  Ref<EventAttractionView> _eventAttractionView;
  std::int64_t _eventAttractionId = -1;  // whose levels the rows hold
  std::vector<Ref<EventAreaLvListNode>> _nodes;
  Ref<EventAreaLvListNode> _selectNode;
  Callback<void()> _updateSetLvCallback;
};
}  // namespace EventArea
