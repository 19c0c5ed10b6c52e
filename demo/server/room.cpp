// The room: its furniture, its heroes, visits.
#include "server/call.h"

namespace demo {
static On data("my_room/get_data", [](Call& c) {
  auto lists = [&](Json bonuses, std::int64_t presents, Json banners, std::int64_t missions) {
    c.api = {{"received_login_bonus_table_id_arr", std::move(bonuses)}, {"present_count", presents}, {"active_banner_ids", std::move(banners)},
             {"gift_decoration_list", Json::list()}, {"info_count", 0}, {"comp_mission_count", missions}};
  };
  if (c.has("target_user_id")) {
    auto friendId = c.num("target_user_id");
    if (!c.known(friendId)) throw Refuse{404, "player"};
    c.show(friendId, {"user", "user_profile", "user_decoration", "user_unit", "user_like"});
    return lists(Json::list(), 0, Json::list(), 0);
  }
  c.send({"user_decoration", "user_unit", "user_present_box", "user_mission"});
  Json banners = Json::list();
  for (auto banner : c.master["slide_banner"].all()) if (c.running(banner)) banners.add(banner.id());
  std::int64_t presents = 0, missions = 0;
  for (auto& present : c.rows("user_present_box")) presents += present.num("status") == 1;
  for (auto& mission : c.rows("user_mission")) missions += mission.num("status") == 2;
  lists(Json::list(), presents, banners, missions);
});
}  // namespace demo
