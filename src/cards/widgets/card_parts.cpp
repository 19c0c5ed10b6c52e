#include "cards/widgets/card_parts.h"

#include <fmt/format.h>
#include <algorithm>

#include "assets/asset_bundle_manager.h"
#include "assets/latest_load.h"
#include "cards/card_status.h"
#include "cards/widgets/common_card_ll.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/recycle_grid_layout_group.h"
#include "ui/showing.h"

void CardParts::Show(Ref<Object> part, bool on) {
  if (part) part->SetActive(on);
}

void CardParts::HideChildren(Ref<Object> parent) { ShowOnlyChild(parent, -1); }

Ref<Object> CardParts::ShowTeam(Ref<Object> parent, int team) {
  constexpr int kFirstTeam = 2;
  return ShowOnlyChild(parent, team - kFirstTeam);
}

Ref<CommonCardLL> CardParts::PlaceLargeCard(Ref<Object> place) {
  if (Ref<CommonCardLL> card = place->GetBelow<CommonCardLL>(WithHidden)) return card;
  return Copy(Templates::Get("Prefabs/Common/CommonCardLL"), place)->Get<CommonCardLL>();
}

void CardParts::ShowPicture(Ref<Image> image, Shared<Picture> picture) {
  if (!image) return;
  image->picture = picture;
  image->GetObject().SetActive(bool(picture));
}

void CardParts::LightIcons(Ref<Object> row, int count) {
  for (int i = 0; row && i < row->ChildCount(); ++i) Show(row->Child(i)->Child(1), i < count);
}

void CardParts::FillHearts(Ref<Image> first, Ref<Image> second, const DB::Card& card, int trust, bool bloomed) {
  const float hearts = card.max_trust > 0 ? float(trust) / float(card.max_trust) : 0;
  if (first) first->fill = std::clamp(hearts, 0.f, 1.f);
  if (!second) return;
  second->fill = std::clamp(hearts - 1, 0.f, 1.f);
  Show(second->GetObject().Parent(), bloomed);
}

bool CardParts::IsBloomed(const DB::UserCard* own) {
  return own && UserCardUtility::IsUserCardBloom(own->id, own->card_id);
}

void CardParts::LoadDeckPicture(const DB::Card& card, const std::string& size, bool bloomed, Ref<Entity> target,
                                Callback<void(Shared<Picture>)> done) {
  Log::Debug(fmt::format("カード : {}{}", card.id, bloomed ? " 開花済" : " 未開花"));
  const auto arrived = [load = LatestLoad(target), done](Shared<Picture> picture) {
    if (load.Arrive()) done(picture);
  };
  if (auto named = Utility::Const::Size::M; bloomed && FromText(size, named))
    AssetBundleManager::GetCardImage(card.asset_id, named, 1, {anyone, arrived});
  else
    AssetBundleManager::GetCardDeckThumbnail(card.asset_id, size, Callback<void(Shared<Picture>)>{anyone, arrived});
}

void CardParts::RefillFromTop(Ref<RecycleGridLayoutGroup> grid, std::size_t count) {
  // Empty first: the cells in view may stand for entries that are gone.
  grid->SetListItemCount(0);
  grid->UpdateListAll();
  if (const Ref<ScrollView> scroll = grid->GetObject().GetAbove<ScrollView>()) scroll->Stop();
  grid->Get<Rect>()->pos.y = 0;
  grid->SetListItemCount(int(count));
}
