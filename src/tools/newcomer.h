#pragma once
#include "tools/player.h"

// A new player who does what the tutorial asks, by taps alone: for tests and tours.
class Newcomer {
 public:
  explicit Newcomer(Player& player) : player_(player) {}

  // From the splash or the title, past the terms, until the tutorial has taken over.
  void LogIn();

  // One tap on what the screen asks for, or a moment's wait.
  void Act();

  // Plays on until that holds; it is asked between the taps.
  void PlayUntil(const std::string& what, Callback<bool()> reached);

  // Until the server has stored that step or a later one.
  void PlayUntilStep(int seq_no);

  // Until the guide has said something and waits for a tap.
  void PlayUntilGuideTalks();

  // Until the room is there, with all that greets the player.
  void PlayToRoom();

  // By the guide's button and its question.
  void Skip();

  // What the guide has said and waits behind; "" at other times.
  std::string GuideSays();

  bool readsOpenings = false;  // else they are skipped by their menu

  // Runs before each tap, with the name of what is about to be tapped.
  std::function<void(const std::string&)> beforeTap;

 private:
  void Register();
  bool TapOneOf(std::initializer_list<const char*> names);

  Player& player_;
};
