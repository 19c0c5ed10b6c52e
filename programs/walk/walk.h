#pragma once
// The walk plays the game by itself, without a display, and saves pictures. Each file of this folder is a chapter:
//   void Play(Walk& walk) {
//     walk.Tap("Group/Menu");
//     walk.Arrive("MenuTopScene");
//     walk.Look("Buttons/OptionBtn", "Option");
//   }
//   const Chapter menu("menu", Begin::New, Play);
#include "tools/visit.h"

// The player of one chapter, with a camera. Pictures are named "<chapter>-<number>-<name>.png".
class Walk : public Visit {
 public:
  // prefix: folder and chapter, "shots/menu".
  Walk(Begin begin, std::string prefix);

  // A picture of the screen as it is now.
  void Save(const std::string& name);

  // One picture of so many moments, three in a row at half size; the game goes on between them.
  void Strip(const std::string& name, int moments = 9, double secondsBetween = .1);

  // Waits for the scene, and saves a picture of it.
  void Arrive(const std::string& scene);

  // Taps the button, waits a moment, and saves a picture of what came.
  void Open(const std::string& button, const std::string& name);

  // The same, and leaves it again: by that button, or else by the back key.
  void Look(const std::string& button, const std::string& name, const std::string& closeButton = {});

  // When it is set, it runs in place of taking a picture.
  std::function<void()> insteadOfPicture;

 private:
  std::string NextFile(const std::string& name);

  std::string prefix_;
  int pictures_ = 0;
};

// Makes a chapter known. Each one begins with a device and a server of its own.
struct Chapter {
  // An error that holds the expected words belongs to the chapter, which brings it about itself.
  Chapter(const char* name, Begin begin, void (*play)(Walk&), const char* expected = "");

  static std::vector<const Chapter*>& All();

  bool Expects(const std::string& error) const { return !expected.empty() && error.find(expected) != error.npos; }

  std::string name, expected;
  Begin begin;
  void (*play)(Walk&);
};
