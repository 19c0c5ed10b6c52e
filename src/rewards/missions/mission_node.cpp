#include <fmt/format.h>

#include "cards/widgets/common_card_s.h"
#include "net/detail_base.h"
#include "rewards/missions/mission_panel.h"
#include "rewards/reward_view.h"
#include "ui/infinite_scroll.h"

// A row of the mission page: condition, progress, reward, and what can be done about it.
class MissionNode : public IScrollNode {
 public:
  FIELDS(card, detail, icon, gauge, compRate, itemName, itemNum, challengeButton, challengeOffButton, recirveButton,
         clearIcon, shadow, highlight)
  void UpdateItem(int row) override;

  void Transition() { Panel()->Transition(index); }

  void Recirve() { Panel()->Recirve(index); }

 private:
  Ref<MissionPanel> Panel() { return GetObject().GetAbove<MissionPanel>(); }

  Ref<CommonCardS> card;
  Ref<Image> icon, gauge;
  Ref<Text> detail, compRate, itemName, itemNum;
  Ref<Object> challengeButton, challengeOffButton, recirveButton;
  Ref<Object> clearIcon, shadow;  // over a mission that is done
  Ref<Object> highlight;          // behind one whose reward waits
  int index = 0;
};

REGISTER(MissionNode, IScrollNode, Transition, Recirve)

namespace {
// A condition that leaves "{id}" open means the kind of its own mission.
std::string ConditionOf(const MissionData& mission) {
  constexpr std::string_view kOpen = "{id}";
  std::string text = mission.Detail;
  for (auto at = text.find(kOpen); at != text.npos; at = text.find(kOpen, at + 1)) {
    const std::string ownKind = fmt::format(R"({{"id":{}}})", int(mission.type));
    text.replace(at, kOpen.size(), Utility::ValuePurse::DetailData("{id}", ownKind, "MissionClear")->GetDetail());
  }
  return text;
}
}  // namespace

void MissionNode::UpdateItem(int row) {
  using enum MissionInfo::Status;
  index = row;
  const MissionData& mission = Panel()->Shown().MissionList.at(index);
  detail->text = ConditionOf(mission);
  gauge->fill = mission.MaxProgress > 0 ? float(mission.CurrentProgress) / float(mission.MaxProgress) : 1;
  compRate->text = fmt::format("{}/{}", mission.CurrentProgress, mission.MaxProgress);

  challengeButton->SetActive(mission.Status == PROCESSING && mission.Link != 0);
  challengeOffButton->SetActive(mission.Status == PROCESSING && mission.Link == 0);
  recirveButton->SetActive(mission.Status == COMPLETED);
  highlight->SetActive(mission.Status == COMPLETED);
  clearIcon->SetActive(mission.Status == RECEIVED);
  shadow->SetActive(mission.Status == RECEIVED);

  itemNum->text = mission.Prize ? RewardView::Times(mission.Prize->Num) : "";
  itemName->text = mission.Prize ? RewardView::NameAndNum(*mission.Prize) : "";
  RewardView::ShowThing(mission.Prize.value_or(Utility::BaseItemData()), icon, card);
}
