// funfair-pack --out DIR [--demo DIR] [--cache DIR] [--jobs N] [--check]
// Makes what the asset server offers out of demo/assets: pictures of the drawings, sounds of the recipes, bundles of
// all of them, the list of the bundles, and the enciphered scripts. What was made once stays in the cache folder under
// the sum of its sources, and all work trees share it: a second run takes well under a second. --check reads the whole
// world instead and tells what does not hold.
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <algorithm>
#include <atomic>
#include <filesystem>
#include <iostream>
#include <mutex>
#include <set>
#include <thread>
#include "engine/data.h"
#include "pack/assets.h"
#include "pack/check/world.h"
#include "pack/movie.h"
#include "pack/picture.h"
#include "pack/shell.h"
#include "server/json.h"

using namespace engine;
using pack::Assets, pack::Drawn, pack::Source;
namespace fs = std::filesystem;

namespace {
// Is it there? Then it stays for another month.
bool InUse(const std::string& kept) {
  std::error_code none;
  fs::last_write_time(kept, fs::file_time_type::clock::now(), none);
  return !none;
}

std::string cache;
int jobs = 0;

// Two builds that pack at once would do all work twice and write over each other: the later one waits, and finds
// everything made. The lock ends with the process.
void WaitForOtherBuilds() {
  fs::create_directories(cache);
  const int lock = open((cache + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
  if (lock < 0 || flock(lock, LOCK_EX) != 0) throw std::runtime_error("cannot write in " + cache);
}

void Write(const std::string& file, const std::string& bytes) {
  if (!WriteFile(file, bytes, FileAccess::Shared, false)) throw std::runtime_error("cannot write " + file);
}

std::string Lower(std::string text) {
  for (char& c : text) c = char(std::tolower(static_cast<unsigned char>(c)));
  return text;
}

// work(i) for all i, on several threads.
template <class Work>
void Crew(std::size_t count, Work work) {
  std::atomic<std::size_t> next = 0;
  std::mutex lock;
  std::string wrong;
  std::vector<std::thread> crew;
  auto run = [&] {
    for (std::size_t i; (i = next++) < count;) try {
        work(i);
      } catch (const std::exception& e) {
        std::lock_guard guard(lock);
        wrong += std::string(e.what()) + "\n";
      }
  };
  for (int i = 1; i < jobs; ++i) crew.emplace_back(run);
  run();
  for (auto& t : crew) t.join();
  if (!wrong.empty()) throw std::runtime_error(wrong);
}

// All sound sheets, as their own program makes them. Their folder is named after everything that they depend on.
void AddSounds(Assets& assets, const std::string& demo, const std::string& program) {
  const std::string catalogue = demo + "/../resources/sound/catalogue.txt";
  std::string all = pack::Contents(catalogue);
  std::vector<std::string> files;
  for (auto folder : {"/sound", "/pack/sound"})
    for (auto& entry : fs::recursive_directory_iterator(demo + folder))
      if (entry.is_regular_file()) files.push_back(entry.path());
  std::ranges::sort(files);
  for (auto& file : files) all += pack::Contents(file);
  const auto folder = cache + "/sheets/" + Hex(Sha256(all)).substr(0, 40);
  if (!InUse(folder)) {
    std::cout << "making sounds" << std::endl;
    const auto fresh = folder + "." + std::to_string(getpid());
    std::string command;
    for (const auto& word : {program, demo + "/sound", catalogue, fresh, "-k" + cache + "/sounds"})
      command += pack::Quoted(word) + " ";
    command += "-j" + std::to_string(jobs);
    if (std::system(command.c_str())) throw std::runtime_error("soundpack failed");
    fs::rename(fresh, folder);
  }
  for (auto& entry : fs::directory_iterator(folder))
    if (entry.path().extension() == ".bytes") {
      auto name = entry.path().filename().string();
      assets["Sound/" + name] = {entry.path(), {}, Sha256(folder + name)};
    }
}

// ---- making ---------------------------------------------------------------------------------------------------------
std::string Kept(const Source& drawing) { return cache + "/pictures/" + Hex(drawing.sum).substr(0, 40); }

std::string Bytes(const Source& s) {
  if (!Drawn(s)) return pack::Fill(pack::Contents(s.file), s.row);
  auto kept = Kept(s);
  if (auto bytes = ReadFile(kept)) return *bytes;
  auto bytes = pack::DrawPicture(s.file, s.row);
  static std::mutex writing;  // two bundles may hold the same picture
  const std::lock_guard lock(writing);
  Write(kept, bytes);
  return bytes;
}

// Battle effects and characters are kept in memory by their bundle's name.
std::string BundleOf(const std::string& path) {
  fs::path p = Lower(path);
  auto top = p.begin()->string();
  bool own = top == "effects" || top == "spines" || top == "sound" || top == "scriptableobject" ||
             p.extension() == ".prefab" || p.extension() == ".bytes";
  return own ? (p.parent_path() / p.stem()).string() : p.parent_path().string();
}

// One flat folder.
std::string FileOf(std::string bundle) {
  std::ranges::replace(bundle, '/', '+');
  return bundle;
}

// A second name for a kept file: it costs nothing, and outlives the cache folder.
void Place(const std::string& kept, const std::string& at) {
  std::error_code otherDisk;
  fs::create_hard_link(kept, at, otherDisk);
  if (otherDisk) fs::copy_file(kept, at);
}

// What no build has used for a month.
void ForgetOld() {
  auto month = fs::file_time_type::clock::now() - std::chrono::hours(24 * 30);
  std::error_code gone;
  for (auto folder : {"/pictures", "/sounds", "/sheets", "/movies", "/bundles"})
    for (auto& entry : fs::directory_iterator(cache + folder, gone))
      if (auto last = fs::last_write_time(entry, gone); !gone && last < month) fs::remove_all(entry, gone);
}

// Packs one bundle and returns its entry in the list.
demo::Json Pack(const std::string& name, const std::vector<std::pair<std::string, Source*>>& files,
                const std::map<std::string, std::string>& bundles, const std::string& out) {
  demo::Json names = demo::Json::list();
  std::string sums = "2";  // another number packs all bundles anew, also of the same assets
  std::set<std::string> others;
  for (auto& [path, source] : files) {
    names.add("Assets/AssetBundle/" + path);
    sums += path + source->sum;
    if (Drawn(*source) || path.ends_with(".bytes")) continue;
    if (path.starts_with("ScriptableObject/")) continue;  // tables of everything: each thing is fetched when it is used
    auto text = Bytes(*source);                           // templates name other assets by their path
    constexpr std::string_view mark = "Assets/AssetBundle/";
    for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos;) {
      at += mark.size();
      if (auto found = bundles.find(text.substr(at, text.find_first_of("\";<> \n", at) - at));
          found != bundles.end() && found->second != name)
        others.insert(found->second);
    }
  }
  auto kept = cache + "/bundles/" + Hex(Sha256(sums)).substr(0, 40);
  demo::Json sum;
  if (auto text = ReadFile(kept + ".json"); text && InUse(kept) && InUse(kept + ".json"))
    sum = demo::Json::parse(*text);
  else {
    Pairs entries;
    for (auto& [path, source] : files) entries.emplace_back("Assets/AssetBundle/" + path, Bytes(*source));
    auto bytes = PackBundle(entries);
    sum = {{"crc", Crc32(bytes)}, {"hash", Hex(Md5(bytes))}, {"size", bytes.size()}};
    Write(kept, bytes);
    Write(kept + ".json", sum.dump());
  }
  Place(kept, out + "/bundles/" + FileOf(name));
  return {{"bundleName", name},
          {"assetNames", names},
          {"dependsBundleNames", std::vector<std::string>(others.begin(), others.end())},
          {"crc", sum["crc"]},
          {"hash", sum["hash"]},
          {"size", sum["size"]}};
}

// Prints what does not hold in the world, with file and row.
int Check(const std::string& demo, const Assets& assets) {
  std::set<std::string> paths;
  for (auto& [path, source] : assets) paths.insert(path);
  check::World world(demo, std::move(paths));
  check::CheckColumns(world);
  check::CheckRules(world);
  check::CheckConnections(world);
  check::CheckScripts(world);
  check::CheckDrawings(world, assets);
  for (auto& problem : world.problems) std::cout << problem << "\n";
  std::cout << world.problems.size() << " problems" << std::endl;
  return world.problems.empty() ? 0 : 1;
}

void PackAll(const std::string& demo, const std::string& out, Assets& assets, const std::string& movie) {
  for (auto& [path, source] : assets)
    if (source.sum.empty())
      source.sum = Drawn(source) ? pack::PictureSum(source.file, source.row)
                                 : Sha256(pack::Fill(pack::Contents(source.file), source.row));

  std::vector<const Source*> drawings;
  for (auto& [path, source] : assets)
    if (Drawn(source) && !InUse(Kept(source))) drawings.push_back(&source);
  if (!drawings.empty()) std::cout << "drawing " << drawings.size() << " pictures" << std::endl;
  Crew(drawings.size(), [&](std::size_t i) { Bytes(*drawings[i]); });

  std::map<std::string, std::string> bundleOf;
  std::map<std::string, std::vector<std::pair<std::string, Source*>>> bundles;
  std::map<std::string, std::int64_t> weight;  // a folder of large pictures is not fetched for one of them
  for (auto& [path, source] : assets)
    if (Drawn(source)) weight[BundleOf(path)] += std::int64_t(fs::file_size(Kept(source)));
  for (auto& [path, source] : assets) {
    auto& name = bundleOf[path] = BundleOf(path);
    if (weight[name] > 12'000'000) name = Lower(path.substr(0, path.rfind('.')));
    bundles[name].emplace_back(path, &source);
  }
  auto fresh = out + ".new";
  RemoveFile(fresh);
  fs::create_directories(fresh + "/bundles");
  std::vector<std::string> names;
  for (auto& [name, files] : bundles) names.push_back(name);
  std::vector<demo::Json> list(names.size());
  Crew(names.size(), [&](std::size_t i) { list[i] = Pack(names[i], bundles[names[i]], bundleOf, fresh); });

  auto key = ReadFile(demo + "/script_key").value_or("");
  for (auto& entry : fs::directory_iterator(demo + "/assets/adv_script")) {
    if (entry.path().extension() != ".txt") continue;
    auto secret = AesEncrypt(key, pack::Contents(entry.path()));
    if (!secret) throw std::runtime_error("the script key must have 16 characters");
    Write(fresh + "/adv_script/" + entry.path().filename().string(), Base64(*secret));
  }
  for (std::string name : {"ResourceAtlas", "ProductsAtlas"})
    Write(fresh + "/atlas/" + Lower(name), PackBundle({{name + ".txt", name}}));
  fs::create_directories(fresh + "/video");
  Place(movie, fresh + "/video/pv2.mp4");
  auto text =
      demo::Json{{"identity", "main_assets"}, {"target", "Android"}, {"version", "1.0.0"}, {"assetBundles", list}}
          .dump();
  Write(fresh + "/main_assets.json", text);
  Write(fresh + "/main_assets_hash", Hex(Md5(text)));
  RemoveFile(out);
  fs::rename(fresh, out);
  ForgetOld();
  std::int64_t size = 0;
  for (auto& bundle : list) size += bundle["size"].num();
  std::cout << assets.size() << " assets in " << names.size() << " bundles, " << size / 1000000 << " MB" << std::endl;
}
}  // namespace

static int Run(int count, char** words) {
  std::string demo = FUNFAIR_DEMO, out;
  const char *own = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
  cache = (own && *own ? std::string(own) : std::string(home ? home : "/tmp") + "/.cache") + "/funfair/world";
  jobs = int(std::max(1u, std::thread::hardware_concurrency()));
  bool check = false;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    if (word == "--check") {
      check = true;
      continue;
    }
    std::string value = i + 1 < count ? words[++i] : "";
    if (word == "--out")
      out = value;
    else if (word == "--demo")
      demo = value;
    else if (word == "--cache")
      cache = value;
    else if (word == "--jobs")
      jobs = std::max(1, std::stoi(value));
    else {
      std::cerr << "funfair-pack: unknown option " << word << "\n";
      return 2;
    }
  }
  if (out.empty() && !check) {
    std::cerr << "funfair-pack: --out DIR or --check is missing\n";
    return 2;
  }
  WaitForOtherBuilds();
  demo::Master master(demo + "/master");
  auto assets = pack::Gather(demo, master);
  AddSounds(assets, demo, fs::read_symlink("/proc/self/exe").parent_path() / "soundpack");
  auto movie = pack::Movie(demo, cache);
  InUse(movie);
  assets["Images/Adv/Video/pv2.mp4.bytes"] = {movie, {}, Sha256(movie)};
  if (check) return Check(demo, assets);
  PackAll(demo, out, assets, movie);
  return 0;
}

int main(int count, char** words) {
  try {
    return Run(count, words);
  } catch (const std::exception& e) {
    std::cerr << "funfair-pack: " << e.what() << "\n";
    return 1;
  }
}
