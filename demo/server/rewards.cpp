// Missions, the present box, items that are used.
#include <algorithm>
#include "server/receipt.h"

namespace demo {
// ---- missions -------------------------------------------------------------------------------------------------------
static On missions("mission/get", [](Call& c) {
  // Brings the missions up to date first, so that the list sent shows the present state.
  c.refreshMissions();
  c.send({"user_mission"});
});
static On receive("mission/receive", [](Call& c) {
  Receipt receipt(c);
  for (auto id : c.ids("user_mission_id_csv", 200)) {
    auto& own = c.rows("user_mission").need("id", id);
    if (own.num("status") != Fulfilled) throw Refuse{409, "not fulfilled, or received already"};
    // Set before the prize is given. An id that is listed twice therefore fails the check above on
    // its second turn and is not paid out again.
    own.set("status", Received);
    auto mission = c.master["mission"].at(own.num("mission_id"));
    receipt.take(mission.num("prize_type"), mission.num("prize_id"), mission.num("prize_amount"));
    c.did("MissionClear", mission.num("mission_type"));
  }
  // After the loop, because the prizes and the cleared missions reported in it may count towards
  // other missions.
  c.refreshMissions();
  c.api = receipt.result();
  c.send({"user_mission"});
});

// ---- presents -------------------------------------------------------------------------------------------------------
// What the holding limits do not allow stays in the box.
static void open(Call& c, Receipt& receipt, Row& present) {
  auto kind = int(present.num("present_type"));
  auto id = present.num("present_id"), amount = present.num("present_amount");
  // Splits a present that fits only in part. With 10 in it and room for 4, a new row of 4 is
  // marked as taken, while this row keeps 6 and stays waiting. With no room nothing is taken and
  // the whole present is listed as left.
  const auto fitting = std::min(amount, c.room(kind, id));
  if (fitting > 0) {
    receipt.take(kind, id, fitting);
    auto& taken = fitting < amount ? c.present(present.text("detail"), kind, id, fitting) : present;
    // The split-off row is new, so it gets the date of the present it came from.
    taken.set("created_at", present.text("created_at"));
    taken.set("status", Taken);
    taken.set("updated_at", c.date());
    taken.set("recieve_date", c.date());
  }
  if (fitting == amount) return;
  present.set("present_amount", amount - fitting);
  // Comes after the amount is lowered, so the receipt names only what is still in the box.
  receipt.leave(present);
}

static On box("present_box/get", [](Call& c) { c.send({"user_present_box"}); });
static On one("present_box/recieve", [](Call& c) {
  auto& present = c.rows("user_present_box").need("id", c.num("id"));
  if (present.num("status") != Waiting) throw Refuse{409, "received already"};
  Receipt receipt(c);
  open(c, receipt, present);
  c.api = receipt.result();
  c.send({"user_present_box"});
});
static On all("present_box/recieve_all", [](Call& c) {
  // Without a list, or with an empty one, presents of every type are opened.
  auto kinds = c.has("type_csv") ? c.ids("type_csv", 10) : std::vector<std::int64_t>();
  std::vector<Row*> waiting;  // before the first is opened: what comes of it may put others into the box
  for (auto& present : c.rows("user_present_box"))
    if (present.num("status") == Waiting && (kinds.empty() || std::ranges::count(kinds, present.num("present_type"))))
      waiting.push_back(&present);
  Receipt receipt(c);
  // The room is worked out anew for each present, so earlier ones can use up the space of later
  // ones. One receipt gathers the results of them all.
  for (auto present : waiting) open(c, receipt, *present);
  c.api = receipt.result();
  c.send({"user_present_box"});
});

// ---- items ----------------------------------------------------------------------------------------------------------
constexpr int kInvitation = 5;  // type of an item

static On use("item/use", [](Call& c) {
  auto item = c.master["item"].at(c.num("item_id"));
  auto amount = c.num("amount", 1, 999);
  auto value = Json::parse(item.text("value"));
  auto& user = c.row("user");
  c.pay(Item, item.id(), amount);
  if (item.id() == BattlePointItem) {
    auto points = amount * value["amount"].num();
    // The limit is on the total: with 980 points, two items of 10 would make 1000 and are refused,
    // while one makes 990.
    if (c.battlePoints() + points > 999) throw Refuse{409, "too many battle points"};
    user.plus("OBP", points);
    c.send({"user_item", "user"});
  } else if (item.text("cls_name") == "TimeLeap") {  // day or night in the park
    user.set("item_time_status", value["type"].num());
    // Counted from now, so using another one sets a new end and does not add a day to the old one.
    user.set("item_time_expire_date", c.date(DaySeconds));
    c.send({"user_item", "user"});
  } else if (item.num("type") == kInvitation) {  // guests with requests in three areas
    // One ordinary or invited guest anywhere in the park is enough to refuse; important requests
    // do not count.
    for (auto& work : c.rows("user_work"))
      if (c.master["work"].find(work.num("work_id")).num("kind") != Important)
        throw Refuse{409, "guests are waiting already"};
    auto areas = c.master["area"].all();
    // The order is random so that the guests do not turn up in the same areas each time. An area
    // with no fitting request is passed over without counting, so the next one gets its chance,
    // and fewer than three may come.
    std::ranges::shuffle(areas, c.world.random);
    int came = 0;
    for (auto& area : areas)
      if (came < 3 && addWork(c, area.id(), Invited)) ++came;
    c.send({"user_item", "user_work"});
  } else
    throw Refuse{400, "this item is not used like that"};
});
}  // namespace demo
