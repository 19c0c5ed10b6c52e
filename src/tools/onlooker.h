#pragma once
#include <string>
#include <vector>

#include "app/engine.h"

// Looks over a player's shoulder: notes scenes, popups and requests, and sees what a person would call broken.
class Onlooker {
 public:
  Onlooker();
  ~Onlooker();
  Onlooker(const Onlooker&) = delete;

  // A line of the story, with the time.
  void Note(const std::string& what);

  // Keeps it for the next Check, unless it is expected.
  void Found(const std::string& trouble);

  // Complains of the first of these since it began to look: an error in the log, a request that the game should have
  // known to be in vain or that went out twice, touches that get through during a request or a change of scene.
  void Check();

  // Throws Player::Stuck with the trouble, the story so far and what the program waits for.
  [[noreturn]] void Complain(const std::string& trouble);

  // What is not as on a screen at rest: the loading screen, a veil or a blur without its popup, a popup that is counted
  // but not seen, a panel that never arrives. Empty when all is in order; else it may still pass.
  static std::string Disorder();

  // "Footer(Clone)/01Canvas/Offset/Group/Menu"
  static std::string PathOf(Ref<Object> object);

  std::string expected;  // what holds these words is no trouble

 private:
  void OnScene(const std::string& name);
  void OnRequest(const std::string& path);
  void OnRefused(int code);
  void OnFrame();

  Ref<Entity> listener_;  // owns the callbacks
  std::vector<std::string> story_;
  std::string trouble_, request_;
  bool hasHadSay_ = true;  // since the last request the player could act, or a scene has begun
};
