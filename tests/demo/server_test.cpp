#include "engine/data.h"
#include "support/demo_server.h"
#include <gtest/gtest.h>

using engine::Json::Value;

namespace {
#if __has_feature(address_sanitizer)
const bool sanitized = (DemoServer::program = "funfair-server-sanitized", true);
#endif
Value Parse(const std::string& text) { return engine::Json::Parse(text).value_or(Value()); }

// A player who asks by hand.
struct Player {
  explicit Player(const DemoServer& server) : server(server) {
    auto user = Rows(Ask("user/login", {{"api_ver", "1.0"}, {"apk_ver", "25"}}), "user").at(0);
    id = user.At("id").Text();
    password = user.At("passwd").Text();
  }
  Value Ask(const std::string& path, DemoServer::Form form = {}) {
    if (!id.empty()) form.emplace_back("user_id", id);
    return Parse(server.post(path, form));
  }
  static std::vector<Value> Rows(const Value& reply, std::string_view table) {
    std::vector<Value> out;
    for (auto all = Parse(reply.At("DB").Text()); auto& row : all.At(table).Items()) out.push_back(Parse(row.Text()));
    return out;
  }
  const DemoServer& server;
  std::string id, password;
};
}  // namespace

TEST(DemoServer, APlayerOutlivesItAndLogsInWithThePasswordOfTheFirstReplyAlone) {
  DemoServer server;
  Player player(server);
  server.restart();
  auto again = player.Ask("user/login", {{"passwd", player.password}});
  EXPECT_FALSE(Parse(again.At("API").Text()).At("is_new").Flag());
  EXPECT_EQ(Player::Rows(again, "user_card").size(), 5u);
  EXPECT_EQ(player.Ask("user/login", {{"passwd", "guess"}}).At("rc").Integer(), 401);
}
