#pragma once
#include "cards/widgets/deck_card_info_base_ui.h"

// A plain cell for picking one of the player's own cards: picture, element and level.
class ScoutSelectCardInfo : public CardSmallInfoUIBase {
 public:
  FIELDS()
  using CardSmallInfoUIBase::Initialize;
  void Initialize(std::int64_t userCardID, Ref<Object> cardTemplate, Callback<void(std::int64_t userCardID)> tapped);

 protected:
  void initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*, const Rows<DB::Unit>*) override;
  void OnPointerClick(const PointerEvent&) override;

 private:
  Callback<void(std::int64_t)> callback;
};
