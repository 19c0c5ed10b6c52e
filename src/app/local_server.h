#pragma once
#include <string>
#include <vector>

// The game server that comes with the program, as a process of its own. It ends with this object, and with the program
// however that ends.
class LocalServer {
 public:
  // players: the file that holds them. program: beside this one.
  explicit LocalServer(const std::string& players, std::vector<std::string> options = {},
                       const std::string& program = "funfair-server");
  ~LocalServer();
  LocalServer(const LocalServer&) = delete;

  // "http://127.0.0.1:40123/<a secret of this start>"; "" when it does not start.
  const std::string& Url() const { return url_; }

  // Until it has died.
  bool Running();

  // Starts one that has died anew, at the same address: the game goes on with it.
  void StartAgain();

  // It has not started because the file with the players is damaged.
  bool FoundDamage() const { return foundDamage_; }

  // Renames that file to "….damaged", or to the next such name that is free, so that the next start begins a new one.
  static void SetAside(const std::string& players);

 private:
  // Its address; "" when it does not start.
  std::string Start(std::vector<std::string> words);

  std::vector<std::string> words_;  // program and options
  std::string url_;
  int process_ = 0, input_ = -1;
  bool foundDamage_ = false;
};
