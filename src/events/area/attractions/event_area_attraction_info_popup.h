#pragma once
#include "app/engine.h"

namespace EventArea {
class EventAttractionView;

// Popup EventAreaAttractionInfo: what an attraction is, and what a charge at its present level may give.
class EventAreaAttractionInfoPopup : public Component {
 public:
  FIELDS(_attractionImage, _nameText, _descriptionText, _lvText, _baseImage, rewardItemImages, _feverTime)
  void Show(Ref<EventAttractionView> view, Shared<Picture> baseSprite, Colour textColor);

 protected:
  void OnUpdate() override;

 private:
  Ref<Image> _attractionImage, _baseImage;
  Ref<Text> _nameText, _descriptionText, _lvText;
  std::vector<Ref<Image>> rewardItemImages;  // each lies in a cell of its own
  Ref<Object> _feverTime;
  Ref<EventAttractionView> _eventAttractionView;
};

// The head of a popup about one attraction: its picture, and name and level in its colours.
class AttractionHeadedPopup : public Component {
 public:
  FIELDS(attractionNameBaseImage, attractionRawImage, lineImage, attractionNameText)

 protected:
  void ShowHead(const EventAttractionView& view, Shared<Picture> nameBase);

 private:
  Ref<Image> attractionNameBaseImage, attractionRawImage, lineImage;
  Ref<Text> attractionNameText;
};
}  // namespace EventArea
