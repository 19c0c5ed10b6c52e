/*
 * Plays the outside world for the phone services: a store set by configuration, dialogs, a game
 * account and a desktop that takes notifications over D-Bus. A request is answered in a later
 * frame, so the tests step frames between asking and checking. What must survive a restart lies in
 * the fixture's folder, while the fixture's own lists run on across restarts and count the
 * deliveries of all runs together.
 */
#include <gio/gio.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>

#include "engine/data.h"
#include "engine/phone.h"
#include "engine/ui.h"
#include "support/frames.h"

using namespace engine;

namespace {
// A phone of its own; Restart is the program killed and started again.
struct PhoneTest : testing::Test {
  void SetUp() override { Restart(); }

  void TearDown() override {
    Loop::Reset();
    RemoveFile(folder);
  }

  // The handlers are added anew for each run, so Reset has to drop the old ones: otherwise one
  // delivery after a restart would be noted twice. Of the two products asked for, only the first
  // exists.
  void Restart() {
    Loop::Reset();
    Paths::Use(folder);
    Config::Set("store", "buy");
    Phone::Shop().delivered.Add({anyone, [this](const Product& p) { bought.push_back(p); }});
    Phone::Shop().failed.Add({anyone, [this](const std::string& id) { refused.push_back(id); }});
    Phone::Shop().Open({"funfair.set01", "no.such.thing"});
    StepFrames(2);
  }

  // Made once for each test, so every Restart within it finds the same saved state.
  std::string folder = testing::TempDir() + "phone-" + NewId();
  std::vector<Product> bought;
  std::vector<std::string> refused;
};

// The other end of the session bus: a desktop that shows notifications.
class Desktop {
 public:
  explicit Desktop(const std::string& socket) {
    const std::string address = "unix:path=" + socket;
    gchar* id = g_dbus_generate_guid();
    server_ = g_dbus_server_new_sync(address.c_str(), G_DBUS_SERVER_FLAGS_NONE, id, nullptr, nullptr, nullptr);
    g_free(id);
    g_signal_connect(server_, "new-connection", G_CALLBACK(&Greet), this);
    g_dbus_server_start(server_);
    // GIO reads this when it first connects to the session bus, so it must be set before the first
    // notification.
    setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
  }

  ~Desktop() {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    g_dbus_server_stop(server_);
    g_object_unref(server_);
  }

  // Whether so many have come, within a few seconds.
  bool Shows(int notifications) {
    // At most 5000 turns of a millisecond. Turning the main context is what lets Greet run.
    for (int turn = 0; turn < 5000 && shown_ < notifications; ++turn) {
      g_main_context_iteration(nullptr, false);
      g_usleep(1000);
    }
    return shown_ == notifications;
  }

 private:
  static gboolean Greet(GDBusServer*, GDBusConnection* game, gpointer desktop) {
    // The reference keeps the connection alive after the signal, and returning true claims it.
    g_dbus_connection_add_filter(static_cast<GDBusConnection*>(g_object_ref(game)), &Hear, desktop, nullptr);
    return true;
  }

  // Runs on GDBus's worker thread, hence the atomic counter. A filter owns the message: it hands
  // it on by returning it, or releases it and returns null.
  static GDBusMessage* Hear(GDBusConnection* game, GDBusMessage* message, gboolean incoming, gpointer desktop) {
    if (!incoming) return message;
    const std::string what = g_dbus_message_get_member(message);
    // A client waits for its unique name before it sends anything else, so Hello needs a reply.
    if (what == "Hello") {
      GDBusMessage* name = g_dbus_message_new_method_reply(message);
      g_dbus_message_set_body(name, g_variant_new("(s)", ":1.1"));
      g_dbus_connection_send_message(game, name, G_DBUS_SEND_MESSAGE_FLAGS_NONE, nullptr, nullptr);
      g_object_unref(name);
    }
    if (what == "Notify") ++static_cast<Desktop*>(desktop)->shown_;
    g_object_unref(message);
    return nullptr;
  }

  GDBusServer* server_;
  std::atomic<int> shown_ = 0;
};
}  // namespace

TEST_F(PhoneTest, APaidPurchaseIsDeliveredUntilItIsConfirmed) {
  ASSERT_EQ(Phone::Shop().Products().size(), 1u);
  EXPECT_FALSE(Phone::Shop().Buy("no.such.thing", "7"));
  EXPECT_TRUE(Phone::Shop().Buy("funfair.set01", "[7, 8]"));
  EXPECT_FALSE(Phone::Shop().Buy("funfair.set01", "7")) << "one at a time";
  EXPECT_TRUE(bought.empty()) << "never inside the call";
  StepFrames(1);
  ASSERT_EQ(bought.size(), 1u);

  Restart();  // before the game has told its server
  // One delivery from each run, both of the same purchase.
  ASSERT_EQ(bought.size(), 2u);
  EXPECT_EQ(bought[0].receipt, bought[1].receipt);
  // The player's text sits in JSON that is itself a string within JSON, so its quotes carry
  // backslashes.
  EXPECT_NE(bought[1].receipt.find("\\\"player\\\":[7, 8]"), std::string::npos);

  Phone::Shop().Confirm(bought[1].transaction);
  Restart();
  EXPECT_EQ(bought.size(), 2u);
}

TEST_F(PhoneTest, AfterACancelledPurchaseTheNextMayStart) {
  Config::Set("store", "cancel");
  Phone::Shop().Buy("funfair.set01", "7");
  StepFrames(1);
  EXPECT_EQ(refused, std::vector<std::string>{"funfair.set01"});
  Config::Set("store", "buy");
  EXPECT_TRUE(Phone::Shop().Buy("funfair.set01", "7"));
}

TEST_F(PhoneTest, AQuestionThatAnotherOneReplacesIsAnsweredWithNo) {
  std::string answers;
  Phone::Dialog("Store", "Buy it?", "Yes", "No",
                {anyone, [&](bool yes) { answers += yes ? "bought " : "not bought "; }});
  Phone::Dialog("Funfair", "Leave?", "Yes", "No", {anyone, [&](bool yes) { answers += yes ? "left" : "stayed"; }});
  StepFrames(2);
  // Only the replaced question has been answered; the second waits for its button.
  EXPECT_EQ(answers, "not bought ");
  FindObject("YesBtn")->Get<Button>()->clicked();
  StepFrames(2);
  EXPECT_EQ(answers, "not bought left");
}

TEST_F(PhoneTest, TheGameAccountOutlivesTheGame) {
  Games::SignIn({});
  StepFrames(1);
  const std::string id = Games::PlayerId(), proof = Games::Proof();
  Games::Report("park_rank_10", 100);
  Restart();
  EXPECT_EQ(Games::PlayerId(), "") << "not signed in yet";
  Games::SignIn({});
  StepFrames(1);
  EXPECT_EQ(Games::PlayerId(), id);
  EXPECT_EQ(Games::Proof(), proof);
  int percent = 0;
  Games::LoadAchievements(
      {anyone, [&](const std::vector<Achievement>& all) { percent = all.empty() ? 0 : all[0].percent; }});
  StepFrames(1);
  EXPECT_EQ(percent, 100);
}

TEST_F(PhoneTest, TheDesktopShowsEachNotificationThatIsDue) {
  Desktop desktop(folder + "-bus");
  for (int i = 0; i < 5; ++i) {
    Phone::Notify(Clock::Utc(), "", "BPが全回復しました！", "");
    StepFrames(1);  // returns before the bus has answered
    // The count must match exactly, so a lost or doubled notification fails in its own round.
    EXPECT_TRUE(desktop.Shows(i + 1));
  }
}
