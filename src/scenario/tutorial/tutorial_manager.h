#pragma once
#include "app/singleton.h"
#include "net/api_manager.h"

// Leads a new player from the title to the room; none when the tutorial is over. The server keeps the step, in the
// player's row; this mirrors it and starts what belongs to it. docs/tutorial.md tells the whole.
class TutorialManager : public SingletonMonoBehavior<TutorialManager> {
 public:
  FIELDS(episodeList)

  // The values of seq_no that have a name. Those between the lessons' first and last are lessons too.
  enum Step : std::int32_t {
    kNotBegun = 0,
    kRegistration = 1100,
    kRegistered = 1200,
    kFirstOpening = 1300,
    kInFirstOpening = 1400,
    kSecondOpening = 1500,
    kOpeningsRead = 1600,
    kParkLessons = 1700,
    kBattleLessons = 4000,
    kFirstVictory = 4200,
    kHeroChoice = 5000,
    kHeroChosen = 6000,
    kLeaving = 7000,
    kFinished = 9999,
  };

  std::int32_t seq_no = kNotBegun;
  Ref<Object> TAdv;         // carries the guide, until the heroes are there to be chosen from
  Ref<Object> TouchEffect;  // the sparks of a tap, which the guide has switched off

  // The step in the player's row.
  static std::int32_t StoredSeqNo();

  // Goes on where the player stopped.
  void CheckSeqNo();

  // Starts what belongs to seq_no. A step that it does not know counts as the last known one before it.
  void CallTutorailSeq();

  // The step is done: asks the server for the next, and starts it before onDone runs.
  void UpdateSeqNo(Callback<void()> onDone = {});

  // To kBattleLessons or kHeroChoice.
  void SkipTutorial(int jumpSeq_no);

  // The player has chosen this card.
  void UpdateSeqNoScout(std::int64_t cardId);

  // Offers the hero's card as the first choice.
  void PopUpCardDetail(std::uint32_t heroID);

  // Takes the tutorial down. The title does it: every failure that the player does not try again leads there.
  void ErrorEvent();

 protected:
  void OnCreate() override;
  void Init() override;

 private:
  void Report(APIManager::Params params, Callback<void()> mirrored);
  void OfferRetry(Callback<void()> report);
  void PlayOpening(std::size_t episode);
  bool GuideRuns() const;
  void StartGuide();
  void TrackReached(int step);
  static void FreeTheGame();

  std::vector<std::string> episodeList;  // the scripts of the two openings
  bool isSuspend = false;                // the step was read at the start of the program
  bool isOpenCardDetaile = false;
};
