#pragma once
// The small popups that show one decoration.
#include "app/engine.h"
#include "net/records/names.h"

namespace Deco {
class DecorationData;
}

// Popup DecorationInfo: picture, story, size and how many there are.
class DecorationInfoUI : public Component {
 public:
  FIELDS(DecorationNameText, DecorationImage, DecorationInfoText, SizeText, NumText)
  bool backToWareHouse = false;  // the warehouse has opened it, and comes back afterwards

  static void Open(Ref<Deco::DecorationData>);
  void Initialize(const DB::Decoration&, bool backToWareHouse = false);

 private:
  Ref<Text> DecorationNameText, DecorationInfoText, SizeText, NumText;
  Ref<Image> DecorationImage;
};

// Popup Stock: shall the chosen piece go to the stock?
class StockDecoPopUp : public Component {
 public:
  FIELDS(OkBtn, messageText, image)
  void Initialized();

 private:
  Ref<Button> OkBtn;
  Ref<Text> messageText;
  Ref<Image> image;
};

// Popup DecorationOpen: the piece that a bloom gave.
class PopUpDecorationOpen : public Component {
 public:
  FIELDS(mesTitleText, getDecoText, decoImage, TitleMessge)

  // A card whose bloom gives none shows the title only.
  void Set(const DB::UserCard&);

 private:
  Ref<Text> mesTitleText, getDecoText;
  Ref<Image> decoImage;
  std::string TitleMessge = "受け取り確認";
};

// Shows the large picture of a decoration on its own object.
class SpawnGameObject : public Component {
 public:
  MEMBER_ENUM(Type, DECORATION)
  FIELDS(path, type)
  std::string path;  // the decoration's id
  Type type = Type::DECORATION;

 protected:
  void OnStart() override;
};
