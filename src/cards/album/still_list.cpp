#include "cards/album/still_list.h"

#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "cards/album/album_list.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "ui/ui_common_utility.h"

REGISTER(StillList, Component, ChengeTab)
REGISTER(StillIcon, Component, OnClick)
REGISTER(StillView, Component, OnClick)

namespace {
constexpr std::size_t kStillsInView = 6;

bool IsSeen(const DB::Still& still) {
  return OwnRow<DB::UserStill>([&](const DB::UserStill& own) { return own.still_id == still.id; });
}
}  // namespace

void StillList::OpenStillList(StillType type) {
  AlbumList::ScrollToTop(GetObject());
  if (std::exchange(nowType, type) == type) return;
  UICommonUtility::ShowHideButton(mainStoryTab, type == StillType::Main);
  UICommonUtility::ShowHideButton(heroStoryTab, type == StillType::Hero);
  UICommonUtility::ShowHideButton(eventStoryTab, type == StillType::Event);

  stillMaster = TableManager<DB::Still>::GetList();
  std::erase_if(stillMaster,
                [type](const DB::Still* still) { return still->story_type != int(type) || !IsSeen(*still); });
  AlbumList::Bind(GetObject(), stillMaster.size(), {this, &StillList::FillCell});
  noStillDataText->SetActive(stillMaster.empty());

  const bool scrolls = stillMaster.size() > kStillsInView;
  Get<ScrollView>("Scroll View")->vertical = scrolls;
  Child("Scroll View/Bar")->SetActive(scrolls);
}

void StillList::FillCell(std::size_t index, Ref<Object> cell) { cell->Get<StillIcon>()->Set(*stillMaster[index]); }

void StillList::OnStillThumbnailClick(std::int64_t stillId) {
  if (DB::Still* still = TableManager<DB::Still>::Get(stillId)) OpenEvent(*still);
}

void StillIcon::Set(const DB::Still& still) {
  stillId_ = still.id;
  image->picture = {};
  AssetBundleManager::GetStillThumbnailTexture(still.image_file, image);
}

void StillIcon::OnClick() {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0007_Choose");
  stillList->OnStillThumbnailClick(stillId_);
}

void StillView::Set(const DB::Still& still) {
  stillViewImg->picture = {};
  AssetBundleManager::GetStillTexture(still.image_file, stillViewImg);
}
