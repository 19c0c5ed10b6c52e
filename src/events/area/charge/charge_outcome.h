#pragma once
#include "events/area/charge/deck_result_info_entity.h"
#include "net/records/replies.h"

namespace EventArea {
// One charge, from the request to its result: the server's word, and how things stood before.
struct ChargeOutcome {
  API::EventAttractionChargeResponse chargeResponse;
  DeckResultInfoEntity deckResultInfoEntity;
  int chargeCostBp = 0;
  int beforeBp = 0, beforeMaxBp = 0;        // the first with the cost paid
  float currentPoint = 0, resultPoint = 0;  // in the gauge before and after; a success has emptied it
  int maxPoint = 0;
};
}  // namespace EventArea
