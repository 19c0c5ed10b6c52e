#include "park/area/requests/request_result_pop_up.h"

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "net/item_manager.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "park/area/requests/request_pop_up.h"
#include "park/stage/my_room_unit.h"

REGISTER(Common::RequestResultPopUp, Common::AreaResultPopup)

namespace Common {
using namespace Utility::ClientAPI;
using Utility::Const::ItemType;

static constexpr float kGaugeDelay = .3f;
static constexpr int kTutorialAmount = 3;

void RequestResultPopUp::Show(const DB::Work& work, const std::vector<std::int32_t>& itemlist,
                              const std::string& open_story_list) {
  scene = CommonAreaScene::Shown();
  commonAreaActEffect = scene->effect;
  comment->text = work.result_serif;
  if (const auto* guest = TableManager<DB::Guest>::Get(work.guest_id))
    AreaLook::ShowGuest(guestPlace, guest->spine_id, ConstantAnimation::Joy);

  // The campaign for attractions decides whether, the one for requests by how much.
  const BoostType boostType = BoostFlag(BoostParentObject::Attraction);
  const bool boosted = boostType != BoostType::Invalide;
  auto raised = [boosted](int amount) {
    return boosted ? BoostRateResult(BoostParentObject::UserWork, amount) : amount;
  };
  ShowCampaign(boosted);
  const int owned = Utility::ItemManager::GetNum(ItemType::KISEKI, Utility::ItemManager::KisekiID);
  ShowKiseki(owned - raised(work.kiseki_num), owned);

  std::vector<ItemInfo> prizes;
  for (const int id : itemlist)
    if (const auto* prize = TableManager<DB::WorkPrize>::Get(id))
      prizes.push_back({prize->prize_type, prize->prize_id, "", raised(prize->prize_amount)});
  itemNode->Fill(itemParent, prizes, boostType);

  const auto stories = GetOpenStoryID(open_story_list);
  CommonAreaScene::StoryAdjustCheck(stories);
  TaskManager::StartCoroutine(GuageAniamtion(stories, 1, kGaugeDelay));
  AudioManager::Play("SE_Common", "SE_AreaItemGet");
  BasePopup::Show();
}

void RequestResultPopUp::TutorialShow() {
  comment->text =
      "ホントにこれ食べてもいいの！？\n"
      "ありがとう！　ボク、パパとママが\n"
      "来るまでいい子で待ってるね……\n"
      "あっ、あれはパパとママだっ、ボク\n"
      "もう行かなきゃ！！　美味しい\n"
      "食べ物をありがとう、またね～！";
  AreaLook::ShowGuest(guestPlace, RequestPopUp::kTutorialGuest, ConstantAnimation::Joy);
  ShowCampaign(false);
  ShowKiseki(0, kTutorialKiseki);
  ShowGauge(float(kTutorialRequestExp) / kTutorialLevelExp, kTutorialRequestExp,
            kTutorialLevelExp - kTutorialRequestExp);
  itemNode->Fill(itemParent, {});
  itemNode->AddTo(itemParent)->SetIcon(Utility::ItemManager::KisekiID, kTutorialKiseki);
  itemNode->AddTo(itemParent)->SetIcon(RequestPopUp::kTutorialPrize, kTutorialAmount);
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0003_PopUP");
  BasePopup::Show();
}
}  // namespace Common
