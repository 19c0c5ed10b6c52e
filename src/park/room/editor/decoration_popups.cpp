#include "park/room/editor/decoration_popups.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "net/records/cards.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/room/deco_decoration_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(DecorationInfoUI, Component)
REGISTER(StockDecoPopUp, Component)
REGISTER(PopUpDecorationOpen, Component)
REGISTER(SpawnGameObject, Component)

void DecorationInfoUI::Open(Ref<Deco::DecorationData> record) {
  PopUpManager::OpenPopUp<DecorationInfoUI>(PopUpManager::PopUpType::DecorationInfo)->Initialize(*record->decotation);
}

void DecorationInfoUI::Initialize(const DB::Decoration& master, bool fromWareHouse) {
  backToWareHouse = fromWareHouse;
  DecorationNameText->text = Deco::DecorationData::NameOf(master);
  DecorationImage->picture = {};
  AssetBundleManager::GetDecoImage(std::to_string(master.id), "M", DecorationImage);
  DecorationInfoText->text = master.detail;
  SizeText->text = fmt::format("{}×{}", master.width, master.height);
  NumText->text = fmt::format("所持数 {}", Deco::DecorationManager::GetDecorationNum(master.id));
}

void StockDecoPopUp::Initialized() {
  const Deco::DecorationData& piece = *Deco::DecorationManager::instance()->selectedDecoration->decorationData;
  messageText->text = Deco::DecorationData::NameOf(*piece.decotation, "") + "を\n倉庫に収納しますか？";
  image->picture = {};
  AssetBundleManager::GetDecoImage(piece.PrefabName(), "M", image);
  OkBtn->clicked.Set([] {
    Deco::DecorationManager::BackInStockMyRoomDeco();
    PopUpManager::ClosePopUp(0);
  });
}

static const DB::Decoration* GiftOfBloom(std::int64_t card) {
  for (const DB::CardEvolution& bloom : TableManager<DB::CardEvolution>::GetData())
    if (bloom.card_id == card) return TableManager<DB::Decoration>::Get(bloom.decoration_id);
  return nullptr;
}

void PopUpDecorationOpen::Set(const DB::UserCard& card) {
  mesTitleText->text = TitleMessge;
  const DB::Decoration* gift = GiftOfBloom(card.card_id);
  getDecoText->text = gift ? gift->name : "";
  decoImage->GetObject().SetActive(gift);
  if (gift)
    AssetBundleManager::GetItemTextureForID(Utility::Const::ItemType::DECO, gift->id, Utility::Const::Size::S,
                                            decoImage);
}

void SpawnGameObject::OnStart() {
  if (type == Type::DECORATION) AssetBundleManager::GetDecoImage(path, "L", GetObject().GetOrAdd<Image>());
}
