#include "support/demo_server.h"
#include <gtest/gtest.h>

TEST(DemoServer, ANewPlayerLogsInAgainWithThePasswordOfTheFirstReply) {
  DemoServer server;
  auto first = server.post("user/login", {{"api_ver", "1.0"}, {"apk_ver", "25"}});
  auto at = first.find(R"(passwd\\\":\\\")");
  ASSERT_NE(at, std::string::npos);
  auto password = first.substr(at + 15, 32);
  EXPECT_NE(first.find(R"(\"is_new\":true,\"user_id\":100000001)"), std::string::npos);
  server.restart();
  DemoServer::Form form{{"user_id", "100000001"}, {"passwd", password}};
  EXPECT_NE(server.post("user/login", form).find(R"(\"is_new\":false,\"user_id\":100000001)"), std::string::npos);
  form[1].second[0] ^= 1;
  EXPECT_EQ(server.post("user/login", form).substr(0, 9), R"({"rc":401)");
}
