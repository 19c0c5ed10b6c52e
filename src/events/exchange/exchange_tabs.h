#pragma once
#include "app/engine.h"
#include "net/records/names.h"
class SetGrayOutMaterials;

namespace EventArea {
class EventAreaExchangeScrollView;

// The tab of one trader.
class EventAreaExchangeTabView : public Component {
 public:
  FIELDS(_onObject, _offObject, _charaImage, _charaGrayOut)

  // npcIdString names the icon.
  void Initialize(std::int64_t id, const std::string& npcIdString);

  void SetTabOnOff(bool isOn);

  std::int64_t GetExchageCharaId() const { return _exchageCharaId; }

  // None until it has come.
  Shared<Picture> GetIconTexture() const;

 private:
  Ref<Object> _onObject, _offObject;
  Ref<Image> _charaImage;
  Ref<SetGrayOutMaterials> _charaGrayOut;
  std::int64_t _exchageCharaId = 0;
};

// The tabs of an event's traders, and the header with the one who stays in the area.
class EventAreaExchangeTabController : public Component {
 public:
  FIELDS(_tabView, _selectCharaIconRawImage, _selectCharaNameText, _exchangeScrollView)

  // Shows the tabs with that trader's chosen, and fills the header.
  void Initialize(std::int64_t eventId, std::int64_t exchageCharaId);

  // The header alone. It stays when the tabs are hidden, and when another one is chosen.
  void SetData(const DB::EventExchangeCharacter& exchangeCharacter);

  void OnSelectTab(int selectIndex);
  void Hide();

 private:
  std::vector<Ref<EventAreaExchangeTabView>> _tabView;
  Ref<Image> _selectCharaIconRawImage;
  Ref<Text> _selectCharaNameText;
  Ref<EventAreaExchangeScrollView> _exchangeScrollView;
  int _selectTabIndex = -1;  // -1: the trader has no tab
};
}  // namespace EventArea
