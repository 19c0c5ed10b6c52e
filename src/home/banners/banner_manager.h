#pragma once
#include "net/records/names.h"
#include "ui/infinite_scroll.h"

// The row of banners: one is seen at a time, and rests exactly in its place. After three seconds the next one comes.
class BannerScrollRect : public ScrollView {
 public:
  FIELDS(VELOCITY)
  float VELOCITY = 10;  // canvas units a frame

  // Hears the number of each banner that comes to rest.
  void SetChangePageAction(Callback<void(int)>);

  // resume: without the pause.
  void StartAutoScroll(bool resume);

  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnStart() override;
  void OnEnable() override;

  // It moves only under the finger and by itself.
  void Follow() override {}

 private:
  Task AutoScroll(bool resume);

  // -1 to the next banner, 1 to the one before, 0 to the nearest.
  Task OffsetBannerPosition(float direction);

  int currentBanner = 0;
  float dragDir = 0;             // of the finger's last movement
  std::uint64_t draggedAt_ = 0;  // the frame of it
  Callback<void(int)> changePageAction;
  TaskHandle offsetColutine, autoScrollColutine;
  bool autoScrolls_ = false;  // it has been started since the last touch
  bool isWaitAutoScroll = false, isResumeAutoScroll = false;
};

// A banner; a tap follows its link, "2,15" to an article, "1,ScoutTopScene,2001" to a screen.
class BannerUI : public Component {
 public:
  FIELDS()
  void Initialize(int number, const DB::SlideBanner&);
  void OnBannerTap();

 private:
  void CallWebView(const std::vector<std::string>& link);
  void CallSceneTransition(const std::vector<std::string>& link);
  const DB::SlideBanner* bannerData = nullptr;
};

// The banners of the home screen, and a dot for each.
class BannerManager : public Component {
 public:
  FIELDS(pageGoList, pageRect, infiniteScroll, bannerScrollRect)

  // Those that the server shows now; none: the strip hides.
  void Set(std::vector<std::int32_t> ids);

 private:
  void InitPage(int count);
  void SetPage(int number);
  std::vector<const DB::SlideBanner*> banerData;
  std::vector<Ref<Object>> pageGoList;  // the first one is there from the start; children: plain, lit
  Ref<Rect> pageRect;
  Ref<InfiniteScroll> infiniteScroll;
  Ref<BannerScrollRect> bannerScrollRect;
};

// Beside the endless row of banners of the scout screen.
class BannerScrollSetup : public IInfiniteScrollSetup {
 public:
  FIELDS()
  void OnUpdateItem(int index, Ref<Object> item) override;
  void OnPostSetupItems() override;
};
