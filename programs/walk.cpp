// Plays the opening by itself, without a display, and through all places of the tab bar and the menu, and saves a
// picture of each:
//   walk FOLDER [1280x720]
#include <cstdio>
#include <cstdlib>

#include "app/local_server.h"
#include "tools/player.h"

namespace {
std::string folder;
int pictures = 0;

// The number in front makes the files sort in the order of the walk: 01-SplashScene.png,
// 02-TitleScene.png. A picture that can't be written throws Stuck, which ends the walk in main.
void Save(const std::string& name) {
  char number[16];
  std::snprintf(number, sizeof number, "%02d-", ++pictures);
  const std::string file = folder + "/" + number + name + ".png";
  if (!Screen::Save(file)) throw Player::Stuck("cannot write " + file);
  std::printf("%s\n", file.c_str());
  std::fflush(stdout);
}

// Opens and closes what a button leads to.
void Look(Player& player, const std::string& button, const std::string& name,
          const std::string& closeBtn = "CloseBtn") {
  // The waits let the popup arrive before its picture is taken, and leave before the caller taps
  // again.
  player.Tap(button);
  player.Wait(1.5);
  Save(name);
  player.Tap(closeBtn);
  player.Wait(1);
}

void Play(Player& player) {
  player.WaitFor("the splash", {anyone, [] { return Scenes::Active() == "SplashScene"; }});
  player.Wait(1);
  Save("SplashScene");
  player.WaitForScene("TitleScene");
  Save("TitleScene");
  player.Tap(Vec2{.5f, .4f});
  Look(player, "ReadBtn", "Terms", "Information(Clone)/CloseBtn");
  player.Tap("AgreeBtn");
  player.WaitForScene("MyRoomScene", 600);
  player.Wait(1);
  Save("Notices");
  player.Tap("Notice/Popup/PopupCanvas/Window/CloseBtn");
  player.Wait(1);
  Save("MyRoomScene");
  // Each turn starts and ends in MyRoomScene, so the places can be reordered or extended freely.
  for (auto [tab, scene] : {std::pair{"Hero", "HeroScene"},
                            {"Story", "StoryScene"},
                            {"Battle", "PrepareBattleScene"},
                            {"Park", "AreaMapScene"},
                            {"Scout", "ScoutTopScene"}}) {
    player.Tap(std::string("Group/") + tab);
    player.WaitForScene(scene);
    Save(scene);
    // scene is a plain char pointer; the std::string makes this compare the text and not the
    // address.
    if (scene == std::string("ScoutTopScene"))
      player.Back();  // it has no tab bar
    else
      player.Tap("Group/Home");
    player.WaitForScene("MyRoomScene");
  }
  player.Tap("Group/Menu");
  player.WaitForScene("MenuTopScene");
  Save("MenuTopScene");
  // Pages and popups of the menu.
  for (std::string page : {"ShopBtn", "TakeOverBtn", "OptionBtn", "HelpBtn", "SupportBtn", "CacheBtn", "TitleBtn"}) {
    player.Tap("Buttons/" + page);
    player.Wait(1.5);
    // Cuts off "Btn": ShopBtn is saved as Menu-Shop.
    Save("Menu-" + page.substr(0, page.size() - 3));
    // The support page's own pages are opened from within it, each going back to it. The Back
    // below then leaves the support page itself.
    if (page == "SupportBtn")
      for (std::string paper : {"InquiryBtn", "FrontInquiryBtn", "InformationBtn"}) {
        player.Tap("List/" + paper);
        player.Wait(1.5);
        Save("Support-" + paper.substr(0, paper.size() - 3));
        player.Back();
        player.Wait(1);
      }
    player.Back();
    player.Wait(1);
  }
  // These buttons lead to scenes of their own, so the walk waits for a name and not for a fixed
  // time.
  for (auto [button, scene] : {std::pair{"ProfileBtn", "MyProfileScene"},
                               {"ItemBtn", "ItemListScene"},
                               {"AlbumBtn", "AlbumScene"},
                               {"FriendBtn", "FriendScene"}}) {
    player.Tap(std::string("Buttons/") + button);
    player.WaitForScene(scene);
    Save(scene);
    if (scene == std::string("MyProfileScene")) Look(player, "ChangeBtn", "FavoriteCard");
    if (scene == std::string("FriendScene")) {
      player.Tap("Search/Btn");
      Look(player, "0", "OtherPlayer");  // the first row
    }
    player.Back();
    player.WaitForScene("MenuTopScene");
  }
  player.Tap("Group/Home");
  player.WaitForScene("MyRoomScene");
  Look(player, "LikeBtn", "Likes", "Window/CloseBtn");
}
}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    std::fputs("walk FOLDER [1280x720]\n", stderr);
    return 2;
  }
  folder = words[1];
  Vec2i size{1280, 720};
  // What can't be read keeps its default: "800" alone gives 800x720.
  if (count > 2) std::sscanf(words[2], "%dx%d", &size.x, &size.y);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  // mkdtemp writes the folder's real name over the X's, so this must be a writable array.
  char data[] = "/tmp/funfair-walk-XXXXXX";
  if (!mkdtemp(data) || !Screen::Open(size, true)) return 1;

  int result = 0;
  try {
    // Server and player live inside the try block, so both are gone, the player first, before
    // their folder is removed, also when Stuck is thrown.
    LocalServer server(data + std::string("/server.db"));
    if (server.Url().empty()) throw Player::Stuck("the local server does not start");
    Player player(server.Url(), data);
    Play(player);
  } catch (const Player::Stuck& stuck) {
    std::printf("%s\n", stuck.what());
    result = 1;
  }
  RemoveFile(data);
  return result;
}
