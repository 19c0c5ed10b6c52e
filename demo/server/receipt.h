#pragma once
#include "server/call.h"

namespace demo {
// What a screen shows after receiving: one list for what came, for costumes owned already, for cards that grew.
class Receipt {
 public:
  explicit Receipt(Call& c) : c_(c) {}

  Call::Gain take(std::int64_t kind, std::int64_t id, std::int64_t amount) {
    if (kind == CostumeToo) kind = Costume;  // screens know one kind of costume
    auto gain = c_.give(int(kind), id, amount);
    (gain.discarded ? discarded_ : received_).add({{"type", kind}, {"mst_id", id}, {"amount", amount}});
    nameCompany(gain, kind, id);
    return gain;
  }

  // For a thing that the game names by itself: only what comes with it is listed.
  void takeNamed(std::int64_t kind, std::int64_t id, std::int64_t amount) {
    nameCompany(c_.give(int(kind), id, amount), kind, id);
  }

  void leave(const Row& present) {  // it would pass a holding limit
    left_.add(entry(present, present.num("present_amount")));
  }

  // What was received names whole prizes, also the part that went to the present box.
  Json result() const {
    Json aside = Json::list();
    for (auto& [present, amount] : c_.aside) aside.add(entry(*present, amount));
    return {{"goods_recieve_results",
             {{"result_recieved_list", received_},
              {"result_discard_list", discarded_},
              {"result_over_limit_list", grown_}}},
            {"cant_receive_results", left_},
            {"to_presento_box_results", aside}};
  }

 private:
  void nameCompany(const Call::Gain& gain, std::int64_t kind, std::int64_t id) {
    for (auto& [also, item] : gain.also) received_.add({{"type", int(also)}, {"mst_id", item}, {"amount", 1}});
    if (kind == Card && gain.before >= 0)
      grown_.add({{"user_id", c_.me},
                  {"mst_id", id},
                  {"user_card_id", gain.row},
                  {"before_over_limit_count", gain.before},
                  {"after_over_limit_count", gain.after},
                  {"changed_item_count", gain.converted},
                  {"change_item_num_per_card", gain.each}});
  }

  static Json entry(const Row& present, std::int64_t amount) {
    Json row = Json::object();
    for (auto field : {"id", "user_id", "present_type", "present_id", "status"}) row.at(field) = present.num(field);
    for (auto field : {"detail", "created_at", "updated_at"}) row.at(field) = present.text(field);
    row.at("present_amount") = amount;
    return row;
  }

  Call& c_;
  Json received_ = Json::list(), discarded_ = Json::list(), grown_ = Json::list(), left_ = Json::list();
};
}  // namespace demo
