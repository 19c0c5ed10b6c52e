// The way of a tune from its bundle to the ear, step by step, with the memory in view.
#include <fmt/format.h>
#include <array>
#include <filesystem>

#include "assetfw/brisklet.h"
#include "assets/asset_bundle_manager.h"
#include "tools/menu/developer_scene.h"
#include "tools/trials/memory_label.h"

namespace {
constexpr const char* kSheet = "BGM_Battle";

std::string InBundle(const char* ending) { return fmt::format("Assets/AssetBundle/Sound/{}.{}.bytes", kSheet, ending); }

std::string InCache(const char* ending) { return fmt::format("{}/{}.{}", Paths::Cache(), kSheet, ending); }

bool IsCopied(const char* ending) {
  std::error_code unreadable;
  return std::filesystem::exists(InCache(ending), unreadable);
}

// One cue. A step whose turn has not come does nothing.
struct TestData {
  std::string cue;
  Ref<TextAsset> textAssetAcb, textAssetAwb;
  Sound::Sheet acb;
  std::optional<Sound::Player> player;
  Ref<Component> owner;

  void Download() {
    AssetBundleManager::GetObject<TextAsset>(InBundle("acb"),
                                             {owner, [this](Ref<TextAsset> asset) { textAssetAcb = asset; }});
    AssetBundleManager::GetObject<TextAsset>(InBundle("awb"),
                                             {owner, [this](Ref<TextAsset> asset) { textAssetAwb = asset; }});
  }

  void Unload() {
    for (const char* ending : {"acb", "awb"}) Brisklet::AssetBundle_UnloadOnMemoryAsset(InBundle(ending));
  }

  void CopyFiles() {
    if (!textAssetAcb || !textAssetAwb) return;
    Log::Debug(InCache("acb") + "\n" + InCache("awb") + "\n memory A : " + MemoryLabel());
    WriteFile(InCache("acb"), textAssetAcb->text);
    WriteFile(InCache("awb"), textAssetAwb->text);
    Log::Debug("\n memory B : " + MemoryLabel());
    Unload();
  }

  void CreatePlayer() { player.emplace(); }

  void LoadCues() {
    if (IsCopied("acb")) acb = Sound::LoadSheet(InCache("acb"), IsCopied("awb") ? InCache("awb") : "");
  }

  void SetCue() {
    if (player && acb) player->SetCue(acb, cue);
  }

  void Play() {
    if (player) player->Start();
  }

  void Stop() {
    if (player) player->Stop();
  }

  void DisposeCues() { acb = {}; }

  void DisposePlayer() {
    Stop();
    player.reset();
  }
};

constexpr std::pair<const char*, void (TestData::*)()> kSteps[] = {
    {"Download AssetBundle", &TestData::Download},
    {"Unload AssetBundle", &TestData::Unload},
    {"Copy AssetBundle", &TestData::CopyFiles},
    {"Create Player", &TestData::CreatePlayer},
    {"Load ACB", &TestData::LoadCues},
    {"Set Player", &TestData::SetCue},
    {"Play Sound", &TestData::Play},
    {"Play Stop", &TestData::Stop},
    {"Dispose ACB", &TestData::DisposeCues},
    {"Dispose Player", &TestData::DisposePlayer},
};
}  // namespace

// A row of steps for each of nine battle tunes.
class CriTestScene : public Component {
 public:
  FIELDS(grid, label)
  Ref<Object> grid;  // as wide as a cue's name and its steps
  Ref<Text> label;

  void UnloadAll() { Brisklet::AssetBundle_UnloadOnMemoryAssetBundles(); }

  void OpenSound() { Sound::Open(); }

 protected:
  void OnStart() override {
    for (int number = 1; TestData & row : testList) {
      row.cue = fmt::format("Battle_BGM_{:03}", number++);
      row.owner = this;
      AddCell(row.cue, {})->Get<Image>()->SetEnabled(false);
      for (auto [name, step] : kSteps) AddCell(name, {this, [&row, step] { (row.*step)(); }});
    }
  }

  void OnUpdate() override {
    label->text = fmt::format("{}    acb file exists  : {}    awb file exists  : {}", MemoryLabel().substr(1),
                              IsCopied("acb"), IsCopied("awb"));
  }

  void OnDestroy() override {
    for (TestData& row : testList) row.Stop();
  }

 private:
  Ref<Object> AddCell(const std::string& name, Callback<void()> tapped) {
    const Ref<Object> cell = DeveloperScene::AddRow(grid, name, std::move(tapped));
    const Ref<Text> text = cell->Get<Text>("Text");
    cell->name = name;
    text->size = 13;
    text->wrap = true;
    text->align = Align::center;
    return cell;
  }

  std::array<TestData, 9> testList;
};
REGISTER(CriTestScene, Component, UnloadAll, OpenSound)
