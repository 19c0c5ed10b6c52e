// Sound by the names of sheet and cue: what is fetched, what stops what, what stays loaded.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <regex>

#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "assets/my_room_audio.h"
#include "support/folder_test.h"
#include "support/http_server.h"

// Plays sounds by sheet and cue and checks what is heard, what is stopped and which sheets stay
// loaded. Most tests put a cue file and a wave file straight into the cache, so no server is
// needed; one test offers bundles over HTTP and damages the cached files between plays. Time
// passes only through Wait, which steps the loop. AudioManager is used through static calls, so
// the order of calls within a test matters: a sound or sheet left by one step affects the next.
class Audio : public FolderTest {
 protected:
  Audio() {
    const std::string cues = *ReadFile(Paths::Resources() + "/sound/Sound_OnROM.acb.bytes");
    // Cuts from the first wave line to the next line that starts with "cue", which is the body of
    // one cue, and puts back the newline lost in the cut. The resource must hold both marks in
    // this order.
    tune = cues.substr(cues.find("  wave"), cues.find("\ncue", 1) - cues.find("  wave")) + "\n";
  }

  // A sheet whose cues all play one long tune.
  std::string Cues(const std::vector<std::string>& names) {
    std::string text;
    for (auto& name : names) text += "cue " + name + " BGM loop\n" + tune;
    return text;
  }

  // Lays down both halves of a sheet as if they had been downloaded. Every sheet gets the same
  // wave file, which the copied tune fits. The copy throws if the file exists, so call this once
  // per sheet in a test.
  void Cache(const std::string& sheet, const std::vector<std::string>& cues) {
    WriteFile(Paths::Cache() + "/" + sheet + ".acb", Cues(cues));
    std::filesystem::copy(Paths::Resources() + "/sound/Sound_OnROM.awb.bytes", Paths::Cache() + "/" + sheet + ".awb");
  }

  static bool Cached(const std::string& file) { return std::filesystem::exists(Paths::Cache() + "/" + file); }

  static void Wait(double seconds) {
    // Adding .5 rounds to the nearest frame; plain truncation could lose one when the product
    // falls just below a whole number.
    for (int i = 0; i < int(seconds * 60 + .5); ++i) Loop::Step(1 / 60.0);
  }

  std::string tune;
};

TEST(CueSheets, SpeakTheNumbersThatDataHold) {
  const std::vector<std::pair<int, const char*>> sheets{
      {339, "BGM_ADV"},     {360, "BGM_Park"},         {361, "SE_ADV"},  {362, "SE_Battle"}, {363, "SE_Common"},
      {385, "Sound_OnROM"}, {708, "VO_Card_40402003"}, {766, "VO_Load"}, {788, "VO_SpSkill"}};
  for (auto& [number, name] : sheets) {
    EXPECT_EQ(CueSheets::SheetName(number), name);
    EXPECT_EQ(CueSheets::SheetNumber(name), number);
  }
  EXPECT_EQ(CueSheets::SheetName(100000), "");
  // Names are matched by case: SE_Common is 363, but its lower-case form is unknown and gives -1.
  EXPECT_EQ(CueSheets::SheetNumber("se_common"), -1);
  EXPECT_EQ(CueSheets::Cues("SE_Common")[67], "BGM_Room");
  EXPECT_EQ(CueSheets::Cues("SE_Common")[74], "BGM_Marrowin");
  EXPECT_EQ(CueSheets::Cues("BGM_Park")[1], "CMN_BGM_002");
  std::size_t cues = 0;
  // Runs to 788, the highest number in the list above. The total notices a cue lost from or added
  // to any of these sheets, which the samples alone would not.
  for (int i = 0; i < 789; ++i) cues += CueSheets::Cues(CueSheets::SheetName(i)).size();
  EXPECT_EQ(cues, 14429u);
}

// Whoever mistypes a sound hears nothing, and nobody notices.
TEST(CueSheets, KnowEverySoundThatTheProgramNames) {
  // Finds calls whose sheet and cue are both written as literals on one line, such as
  // Play("SE_Common", "SE_Title"), and captures the two names. Calls with variables are passed
  // over.
  const std::regex call("(?:Play|PlayOnRom|StopPlayback|IsPlayingSound|SetCue)\\(\"(\\w+)\", \"(\\w+)\"[,)]");
  int found = 0;
  for (auto& entry : std::filesystem::recursive_directory_iterator(Paths::Resources() + "/../src")) {
    if (entry.path().extension() != ".cpp") continue;
    const std::string text = *ReadFile(entry.path());
    for (std::sregex_iterator at(text.begin(), text.end(), call), end; at != end; ++at, ++found) {
      auto& cues = CueSheets::Cues((*at)[1].str());
      EXPECT_TRUE(std::find(cues.begin(), cues.end(), (*at)[2].str()) != cues.end())
          << (*at)[0] << " in " << entry.path();
    }
  }
  // Guards the pattern itself: if it stopped matching the sources, the loop would check nothing
  // and pass.
  EXPECT_GT(found, 5);
}

TEST_F(Audio, StopsOthersInTwoWays) {
  Cache("BGM_Park", {"CMN_BGM_001", "CMN_BGM_002"});
  Cache("SE_Common", {"SE_Title", "SE_Bloom"});
  const auto playing = [](const char* sheet, const char* cue) { return AudioManager::IsPlayingSound(sheet, cue); };
  // Without a stop flag sounds run side by side, so this one is still there after the park music
  // starts.
  AudioManager::Play("SE_Common", "SE_Title");
  AudioManager::Play("BGM_Park", "CMN_BGM_001");
  AudioManager::Play("BGM_Park", "CMN_BGM_001", true);  // plays already: nothing starts, nothing stops
  EXPECT_TRUE(playing("SE_Common", "SE_Title"));

  // The last argument ends the sounds of other sheets only, while the flag in third place, used
  // further down, ends those of its own sheet too.
  AudioManager::Play("BGM_Park", "CMN_BGM_002", "ParkBGM_Change", 0, true);  // the other cue of its own sheet goes on
  EXPECT_TRUE(playing("BGM_Park", "CMN_BGM_001"));
  EXPECT_TRUE(playing("BGM_Park", "CMN_BGM_002"));
  EXPECT_FALSE(playing("SE_Common", "SE_Title"));

  AudioManager::Play("SE_Common", "SE_Title");
  AudioManager::Play("SE_Common", "SE_Bloom", true);  // here it ends as well
  EXPECT_FALSE(playing("BGM_Park", "CMN_BGM_001") || playing("BGM_Park", "CMN_BGM_002") ||
               playing("SE_Common", "SE_Title"));
  EXPECT_TRUE(playing("SE_Common", "SE_Bloom"));

  AudioManager::Play("SE_Common", 0);
  // A cue played by number is asked for by that number as text.
  EXPECT_TRUE(playing("SE_Common", "0"));
  AudioManager::PlayCoroutine(.5f, "BGM_Park", "CMN_BGM_001");
  // At .4 of a .5 second delay nothing may sound yet; .2 more brings it to .6. The delayed start
  // stops nothing, so SE_Bloom goes on.
  Wait(.4);
  EXPECT_FALSE(playing("BGM_Park", "CMN_BGM_001"));
  Wait(.2);
  EXPECT_TRUE(playing("BGM_Park", "CMN_BGM_001"));
  EXPECT_TRUE(playing("SE_Common", "SE_Bloom"));
}

TEST_F(Audio, StopPlaybackEndsTheFirstOfTwo) {
  Cache("SE_Common", {"SE_Title"});
  AudioManager::Play("SE_Common", "SE_Title");
  AudioManager::Play("SE_Common", "SE_Title");
  AudioManager::StopPlayback("SE_Common", "SE_Title");
  // The question by name already answers no, while the player is still busy with the second
  // playback. Only Stop, which takes the whole sheet, silences that one.
  EXPECT_FALSE(AudioManager::IsPlayingSound("SE_Common", "SE_Title"));
  EXPECT_EQ(AudioManager::GetPlayer("SE_Common")->GetStatus(), Sound::Player::Status::Playing);
  AudioManager::Stop("SE_Common");
  EXPECT_EQ(AudioManager::GetPlayer("SE_Common")->GetStatus(), Sound::Player::Status::Stopped);
}

TEST_F(Audio, ASceneKeepsWhatPlaysAndWhatEveryoneNeeds) {
  // The comma makes both calls the body of the loop: the files have to lie in the cache before the
  // sheet is preloaded.
  for (auto sheet : {"SE_Common", "VO_Hero_201", "VO_Hero_202", "BGM_Event001_Alice"})
    Cache(sheet, {"a"}), AudioManager::PreLoadAdb(sheet);
  AudioManager::SetCueSheetsList("BGM_Event001_Alice");
  AudioManager::Play("VO_Hero_201", "a");
  // The check starts a sound in every sheet that is loaded, so asking changes what plays.
  const auto loaded = [](const char* sheet) {  // only the player of a loaded sheet has its cues
    AudioManager::SetCue(sheet, "a", false);
    return AudioManager::GetPlayer(sheet)->Start().Playing();
  };
  AudioManager::Reset();
  // Of the four sheets, SE_Common always stays, VO_Hero_201 stays because it plays, and the event
  // music because it was put on the list. VO_Hero_202 has no such reason and goes.
  EXPECT_TRUE(loaded("SE_Common"));
  EXPECT_TRUE(loaded("VO_Hero_201"));
  EXPECT_TRUE(loaded("BGM_Event001_Alice"));
  EXPECT_FALSE(loaded("VO_Hero_202"));
  // Needed before the second Reset: the checks above started VO_Hero_201 again, and a playing
  // sheet would be kept.
  AudioManager::StopAll();
  AudioManager::Reset();
  EXPECT_FALSE(loaded("VO_Hero_201"));
  // Unlike Reset, this also drops the sheet that every scene needs.
  AudioManager::DestroyAll();
  EXPECT_FALSE(loaded("SE_Common"));
}

TEST_F(Audio, ParkMusicGoesOnAndChangesItsMix) {
  Cache("BGM_Park", {"CMN_BGM_002"});
  Cache("SE_Common", {"BGM_Room", "BGM_ZOR"});
  Cache("SE_Battle", {"a"});
  AudioManager::Play("SE_Battle", "a");
  MyRoomAudio::PlayMyRoomBgm();
  EXPECT_FALSE(AudioManager::IsPlayingSound("SE_Battle", "a"));
  EXPECT_TRUE(AudioManager::IsPlayingSound("BGM_Park", "CMN_BGM_002"));
  // The park music starts at once, but the cue that goes with it follows a little later, within .2
  // seconds.
  EXPECT_FALSE(AudioManager::IsPlayingSound("SE_Common", "BGM_Room"));
  Wait(.2);
  EXPECT_TRUE(AudioManager::IsPlayingSound("SE_Common", "BGM_Room"));
  AudioManager::Play("SE_Battle", "a");
  MyRoomAudio::PlayAreaBgm(301);
  // The music already runs, so this time the new cue is there without a wait, and the battle sound
  // is left alone.
  EXPECT_TRUE(AudioManager::IsPlayingSound("SE_Common", "BGM_ZOR"));
  EXPECT_TRUE(AudioManager::IsPlayingSound("SE_Battle", "a"));
}

// Screens start their music over what plays. Only the cue itself can end that.
TEST_F(Audio, ATuneEndsTheOneBefore) {
  Cache("BGM_Park", {"CMN_BGM_002"});
  AudioManager::Play("BGM_Park", "CMN_BGM_002");
  // No stop flag is given, and cues made by Cues play side by side in other tests. The end of the
  // park music therefore comes from the real BGM_Title cue.
  AudioManager::PlayOnRom("Sound_OnROM", "BGM_Title");
  EXPECT_FALSE(AudioManager::IsPlayingSound("BGM_Park", "CMN_BGM_002"));
  EXPECT_TRUE(AudioManager::IsPlayingSound("Sound_OnROM", "BGM_Title"));
}

TEST_F(Audio, ButtonsAndClipsPlayTheirSounds) {
  Cache("SE_Common", {"SE_Title"});
  auto object = Copy(Templates::Read(
      R"(<object><Rect/><Button/><SoundPlayer loadType="ON_ROM" SheetName="Sound_OnROM" CueName="BGM_Title"/>
    <AnimSoundPlayer SheetName="SE_Common"/><CommonSE taptype="Up" seType="SE_Title"/></object>)",
      "Button"));
  Wait(.1);
  object->Get<Button>()->clicked();
  EXPECT_TRUE(AudioManager::IsPlayingSound("Sound_OnROM", "BGM_Title"));  // long before anything is downloaded
  object->Get<PointerEvents>()->down(PointerEvent());
  // The sound is set to "Up", so pressing stays silent and only letting go plays it.
  EXPECT_FALSE(AudioManager::IsPlayingSound("SE_Common", "SE_Title"));
  object->Get<PointerEvents>()->up(PointerEvent());
  EXPECT_TRUE(AudioManager::IsPlayingSound("SE_Common", "SE_Title"));
  AudioManager::StopAll();
  // Called by name, as an animation clip would do it. The component knows the sheet, and the cue
  // comes with the call.
  EXPECT_TRUE(object->Call("PlaySE", {true, "SE_Title"}));
  EXPECT_TRUE(AudioManager::IsPlayingSound("SE_Common", "SE_Title"));
}

TEST_F(Audio, MissingFilesAreFetchedAndALostWaveFileAgain) {
  TestServer server;
  std::map<std::string, std::string> files;
  AssetBundleList list{"main_assets", "Android", "1.0.0", {}};
  // Adds a bundle to the list and its bytes to the server, with checksums that match. All offers
  // must come before the list is written out below.
  const auto offer = [&](const std::string& bundle, const std::string& asset, const std::string& content) {
    const std::string bytes = PackBundle({{asset, content}});
    list.assetBundles.push_back({bundle, {asset}, {}, Crc32(bytes), Hex(Md5(bytes)), std::int64_t(bytes.size())});
    files["/as//main_assets/Android/1.0.0/" + bundle] = bytes;
  };
  offer("acb", "Assets/AssetBundle/Sound/VO_Load.acb.bytes", Cues({"VO_Load_001"}));
  offer("awb", "Assets/AssetBundle/Sound/VO_Load.awb.bytes",
        *ReadFile(Paths::Resources() + "/sound/Sound_OnROM.awb.bytes"));
  // A sheet with a wave file but no cue file on the server; it can never load completely and
  // serves the count of answers further down.
  offer("half", "Assets/AssetBundle/Sound/VO_HENSIN.awb.bytes", "");
  files["/as//main_assets/Android/1.0.0/main_assets.json"] = Json::Write(list);
  // The handler reads the map without a lock, which works because nothing is added once the server
  // has started.
  server.http.Get(".*", [&](const httplib::Request& request, httplib::Response& reply) {
    if (auto file = files.find(request.path); file != files.end())
      reply.set_content(file->second, "application/octet-stream");
    else
      reply.status = 404;
  });
  const std::string url = server.Start();
  Config::Set("assets", url);
  Config::Set("server", url);
  Brisklet::EntryPoint();

  AudioManager::Stop("VO_Load");  // not there yet: that must not keep it silent
  AudioManager::Play("VO_Load", "VO_Load_001");
  AudioManager::Play("../VO_Load", "VO_Load_001");
  Wait(1);
  EXPECT_TRUE(AudioManager::IsPlayingSound("VO_Load", "VO_Load_001"));
  EXPECT_TRUE(Cached("VO_Load.acb") && Cached("VO_Load.awb"));

  // Unloads the sheet first; otherwise it would play on from memory and the lost wave file would
  // go unnoticed.
  AudioManager::DestroyAll();
  RemoveFile(Paths::Cache() + "/VO_Load.awb");
  AudioManager::Play("VO_Load", "VO_Load_001");
  Wait(1);
  EXPECT_TRUE(AudioManager::IsPlayingSound("VO_Load", "VO_Load_001"));

  const std::string waves = *ReadFile(Paths::Cache() + "/VO_Load.awb");
  for (const bool isNoted : {true, false}) {
    AudioManager::DestroyAll();
    // The spoilt file has the right length, so comparing sizes cannot find the damage. The second
    // round also removes the size noted for it.
    WriteFile(Paths::Cache() + "/VO_Load.awb", std::string(waves.size(), 'x'));
    if (!isNoted) RemoveFile(Paths::Cache() + "/sizes/VO_Load.awb");
    AudioManager::Play("VO_Load", "VO_Load_001");
    Wait(1);
    EXPECT_TRUE(ReadFile(Paths::Cache() + "/VO_Load.awb") == waves) << "spoilt on the disk, and fetched again";
  }

  AudioManager::DestroyAll();
  RemoveFile(Paths::Cache() + "/VO_Load.acb");
  // A wave file without its cue file may belong to another state of the sheet. Two plays in a row
  // ask for it while the download is still to come.
  WriteFile(Paths::Cache() + "/VO_Load.awb", "of older cues");
  AudioManager::Play("VO_Load", "VO_Load_001");
  AudioManager::Play("VO_Load", "VO_Load_001");
  Wait(1);
  EXPECT_TRUE(AudioManager::IsPlayingSound("VO_Load", "VO_Load_001"));

  int answers = 0;
  // One sheet is complete, one lacks its cue file and one does not exist. Each must answer once,
  // or a caller that counts the answers would wait forever.
  for (auto sheet : {"VO_Load", "VO_HENSIN", "no sheet"}) AudioManager::PreLoadAdb(sheet, {anyone, [&] { ++answers; }});
  Wait(1);
  EXPECT_EQ(answers, 3);  // a battle waits for all of them

  // Only the presence of these files is checked afterwards, so empty ones will do.
  for (auto file : {"BGM_ADV.acb", "BGM_ADV.awb", "SE_ADV.acb", "SE_ADV.awb"})
    WriteFile(Paths::Cache() + "/" + file, "");
  AudioManager::RemoveCache();
  EXPECT_FALSE(Cached("BGM_ADV.acb") || Cached("BGM_ADV.awb") || Cached("SE_ADV.acb"));
  // Not everything goes: the wave file of SE_ADV stays although its cue file is removed, and so
  // does the cue file of VO_Load.
  EXPECT_TRUE(Cached("SE_ADV.awb") && Cached("VO_Load.acb"));
}
