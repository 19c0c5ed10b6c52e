#pragma once
#include "app/local_server.h"
#include "tools/player.h"

// How a visit begins. The last three stand in the room, with nothing over it.
enum class Begin {
  Splash,    // the very first start, without the tutorial
  Tutorial,  // the very first start, with it
  New,       // with what every player gets
  Rich,      // with plenty of money and of every item
  Advanced,  // rich, with all cards, costumes and furniture, a strong first deck, grown areas, easy shows won
};

// A temporary folder with a local server in it; gone with the object.
class VisitGround {
 protected:
  explicit VisitGround(Begin begin);
  ~VisitGround();

  std::string ground_;
  std::optional<LocalServer> ownServer_;
};

// A player with a fresh device and a local server of its own, whose draws repeat. For tests, tours and measurements.
class Visit : private VisitGround, public Player {
 public:
  explicit Visit(Begin begin = Begin::New);

  // A request by hand in the player's name, behind the game's back; returns the reply's text.
  //   Post("demo/fail", {{"path", "shop/purchase"}, {"status", "500"}, {"late", "1"}});
  std::string Post(const std::string& path, Pairs form = {});

  // A request through the game's own client, so that the data store gets its rows. Waits for the reply.
  //   Ask("debug/recieve", {{"type", "3"}, {"id", "1201"}, {"amount", "5"}});
  void Ask(const std::string& path, const Pairs& form = {});

  // The same for a request that the caller has put together, to get at its result.
  void Await(const std::string& path, Task request);

  // The request that one of the two is waiting for: no screen has sent it.
  const std::string& AskedByHand() const { return askedByHand_; }

  // Moves the server's clock; the game sees it at its next login.
  void PassTime(std::int64_t seconds);

 private:
  std::string askedByHand_;
};
