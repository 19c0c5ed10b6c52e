// The menu with its pages and popups.
#include "walk.h"

namespace {
// Each word gives both the button and the picture: "Help" taps Buttons/HelpBtn and saves Help.
void Pages(Walk& walk) {
  for (const std::string page : {"Help", "Cache", "Title"}) walk.Look("Buttons/" + page + "Btn", page);
  walk.Open("Buttons/SupportBtn", "Support");
  for (const std::string paper : {"Inquiry", "FrontInquiry", "Information"}) walk.Look("List/" + paper + "Btn", paper);
  walk.Back();
}

void Options(Walk& walk) {
  walk.Tap("Buttons/OptionBtn");
  walk.Wait(.5);
  walk.Drag({.56f, .6f}, {.2f, .6f});
  walk.Save("Option");
  walk.Open("OthersBtn", "OptionOthers");
  walk.Back();
}

// The empty field is saved before anything is typed. SendBtn comes after the password, and its
// answer is the picture Code.
void Transfer(Walk& walk) {
  walk.Open("Buttons/TakeOverBtn", "Transfer");
  walk.Tap("SettingBtn");
  walk.Tap("DataMigrationSetting(Clone)/Field");
  walk.Save("PasswordEmpty");
  walk.Type("hikkoshi5");
  walk.Open("SendBtn", "Code");
  walk.Back();
  walk.Look("Platform/Btn", "Link");
}

// The order is free after the menu has arrived, as long as each part leaves by Back: the next one
// starts from Buttons.
void Play(Walk& walk) {
  walk.Tap("Group/Menu");
  walk.Arrive("MenuTopScene");
  Pages(walk);
  Options(walk);
  Transfer(walk);
}

const Chapter menu("menu", Begin::New, Play);
}  // namespace
