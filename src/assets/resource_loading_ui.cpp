#include "assets/resource_loading_ui.h"

#include <fmt/format.h>
#include <cmath>

#include "app/common_utility.h"
#include "assets/audio_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(ResourceLoadingUI, Component, OnLeftArrowBtnClicked, OnRightArrowBtnClicked)
REGISTER(FullScreenLoadingUI, Component)

namespace {
// By page; the first one has none.
constexpr const char* kDescriptions[] = {
    "",
    "Lumenfold、「スペースエリア」子供用ジェ\n"
    "ットコースターを担当しているキャスト達。遊園地\n"
    "内で一番新しいチーム。怖さを克服して一歩前へ踏\n"
    "み出した先にある楽しさや、喜びを大切にしている。",
    "Lumenfold、「ダークネスエリア」大人用ジ\n"
    "ェットコースターを担当しているキャスト達。それ\n"
    "ぞれが高い身体能力とポテンシャルを誇る。互いに\n"
    "干渉はそれほどせず、個人の力量で仕事をこなす。",
    "Lumenfold、「ガーデンイリア」メリーゴー\n"
    "ラウンドを担当しているキャスト達。遊園地いちき\nらびやかで輝かしい人気のチーム。",
    "Lumenfold、「サバンナエリア」動物ふれあ\n"
    "い広場を担当しているキャスト達。遊園地で唯一兄\n"
    "弟で働いている仲良しチーム。いつもポジティプで\nわんぱくな仕事姿を見かける。",
    "Lumenfold、「サイバーエリア」ゴーカート\n"
    "を担当しているキャスト達。遊園地内のすべての設\n"
    "備のメンテナンスも担当している。三人とも物つく\n"
    "りに対する熱意が強く、時たまに衝突することも。",
    "Lumenfold、「シノビエリア」忍者屋敷を担\n"
    "当しているキャスト達。遊園地内のエリアの中で最\n"
    "小人数で仕事をしているチーム。二人とも忍びで師\n弟関係にある。",
};

// Also lets the team speak.
void ShowTeam(Ref<Object> page, int index) {
  const TeamType team = AllOf<TeamType>()[std::size_t(index)];
  const int id = TeamInfo::GetTeamId(team);
  if (index > 0) AudioManager::Play("VO_Load", fmt::format("VO_Load_{:03}", index), false);

  const std::pair<const char*, std::string> pictures[] = {
      {"Mark/Group/Main/Cmn_SampleLoadingRight", fmt::format("icons/team{}_mark", id)},
      {"Mark/Group/Main/Cmn_SampleLoadingLeft", fmt::format("icons/team{}_mark", id)},
      {"Logo/Cmn_SampleLoadingLogo", fmt::format("icons/team{}", id)},
      {"Character/Cmn_SampleLoadingCharacter", index > 0 ? fmt::format("bg/loading_team{}", id) : "bg/loading1"},
  };
  for (auto& [path, picture] : pictures) page->Get<Image>(path)->picture = Picture::Find(picture);
  page->Child("Description")->SetActive(index > 0);
  page->Get<Text>("Description/Copy/DescriptionText")->text = kDescriptions[index];
  UICommonUtility::ShowHideChildGo(page->Child("Description/TeamFrm"), TeamInfo::GetTeamName(team, false));
}
}  // namespace

void ResourceLoadingUI::OnEnable() {
  currentTeamIndex_ = 0;
  UpdateProgressBar(0);
  ShowTeam(BeforeSwitchingGo, 0);
  BeforeSwitchingGo->Get<Animator>()->Play("Default", 0, 0);
  AfterSwitchingGo->SetActive(false);
}

void ResourceLoadingUI::UpdateProgressBar(float ratio) {
  ProgressBarGo->Get<Text>("ProgressNum")->text = std::to_string(int(std::floor(ratio * 100)));
  ProgressBarGo->Get<Image>("Gauge/Slc_Gauge")->fill = ratio;
  TouchScreenGo->SetActive(ratio >= 1);
  ProgressBarGo->SetActive(ratio < 1);
}

void ResourceLoadingUI::Turn(int by) {
  const int left = currentTeamIndex_;
  currentTeamIndex_ = CommonUtility::Mod(left + by, TeamInfo::GetTotalTeamNum());
  AfterSwitchingGo->SetActive(true);
  ShowTeam(BeforeSwitchingGo, left);
  ShowTeam(AfterSwitchingGo, currentTeamIndex_);
  for (auto& page : {BeforeSwitchingGo, AfterSwitchingGo}) page->Get<Animator>()->Play("In", 0, 0);
}
