#include <gio/gio.h>

#include <cstdlib>
#include <thread>

#include "engine/phone.h"

// Local notifications. They wait in the program, which lives on in the background, and end with it.
namespace engine {
namespace {
struct Notice {
  int id = 0;
  DateTime at;
  std::string title, text;
};

Lasting<std::vector<Notice>> waiting;
Lasting<int> lastId;

// Asking for one that is not there may start one.
bool HasSessionBus() {
  const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  const char* folder = std::getenv("XDG_RUNTIME_DIR");
  return (address && *address) || (folder && g_file_test((std::string(folder) + "/bus").c_str(), G_FILE_TEST_EXISTS));
}

void Send(const Notice& notice) {
  GDBusConnection* bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
  if (!bus) return;
  GVariantBuilder actions, hints;
  g_variant_builder_init(&actions, G_VARIANT_TYPE("as"));
  g_variant_builder_init(&hints, G_VARIANT_TYPE("a{sv}"));
  // Until the answer: with its last user the connection ends, and a service that the bus is starting would hear
  // nothing.
  GVariant* answer = g_dbus_connection_call_sync(
      bus, "org.freedesktop.Notifications", "/org/freedesktop/Notifications", "org.freedesktop.Notifications", "Notify",
      g_variant_new("(susssasa{sv}i)", "Funfair", 0u, "", notice.title.c_str(), notice.text.c_str(), &actions, &hints,
                    -1),
      nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr);
  if (answer) g_variant_unref(answer);
  g_object_unref(bus);
}

void Show(const Notice& notice) {
  Log::Debug("notification: " + notice.title);
  // A bus that does not answer holds up only this thread.
  if (HasSessionBus()) std::thread(&Send, notice).detach();
}

void ShowDue() {
  const DateTime now = Clock::Utc();
  for (std::size_t i = 0; i < waiting->size();) {
    if ((*waiting)[i].at > now) {
      ++i;
      continue;
    }
    Show((*waiting)[i]);
    waiting->erase(waiting->begin() + std::ptrdiff_t(i));
  }
}

const Loop::Hook showing(Phase::Input, &ShowDue);  // also while the game rests
}  // namespace

int Phone::Notify(DateTime utc, std::string, std::string title, std::string text) {
  waiting->push_back({++*lastId, utc, std::move(title), std::move(text)});
  return *lastId;
}

void Phone::CancelNotification(int id) {
  std::erase_if(*waiting, [id](auto& notice) { return notice.id == id; });
}
}  // namespace engine
