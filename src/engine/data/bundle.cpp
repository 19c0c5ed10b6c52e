// A bundle is a ZIP file whose entries are named by the full paths of their assets.
#include <sys/stat.h>
#include <zip.h>
#include <algorithm>
#include <filesystem>
#include <map>
#include "engine/core/resources.h"
#include "engine/data.h"
#include "engine/data/sums.h"

namespace engine {
static std::string Ending(std::string_view path) {
  const auto dot = path.rfind('.');
  return dot == path.npos ? "" : Lower(path.substr(dot));
}

static Asset* ReadText(const std::string&, std::string bytes) {
  auto* a = new TextAsset;
  a->text = std::move(bytes);
  return a;
}

static Asset* ReadTemplate(const std::string& path, std::string bytes) {
  auto root = Templates::Read(bytes.c_str(), path.substr(0, path.rfind('.')));
  if (!root) return nullptr;
  auto* a = new TemplateAsset;
  a->root = root;
  return a;
}

static Asset* ReadRecord(const std::string& path, std::string bytes) {
  const TypeInfo* type = nullptr;
  void* record = MarkupReader(path, std::move(bytes)).ReadRecord(type);
  if (!record) return nullptr;
  auto* a = new DataAsset;
  a->type = type;
  a->record = record;
  return a;
}

using ReaderTable = std::map<std::string, AssetReader, std::less<>>;

// Pictures, controllers and their like come from the parts of the engine that draw them.
static ReaderTable& Readers() {
  static ReaderTable all{{".txt", ReadText}, {".bytes", ReadText}, {".prefab", ReadTemplate}, {".asset", ReadRecord}};
  return all;
}

void SetAssetReader(std::string_view ending, AssetReader reader) { Readers()[Ending(ending)] = reader; }

TemplateAsset::~TemplateAsset() { DestroyNow(root); }

DataAsset::~DataAsset() {
  if (record) type->destroy(record);
}

// ---- reading --------------------------------------------------------------------------------------------------------
struct Bundle::State {
  zip_t* zip;
  std::string file;
  std::map<std::string, Ref<Asset>, std::less<>> assets;
};

static std::vector<Bundle*>& Opened() {
  static std::vector<Bundle*> all;
  return all;
}

Shared<Bundle> Bundle::Open(const std::string& file) {
  int error = 0;
  zip_t* zip = zip_open(file.c_str(), ZIP_RDONLY, &error);
  if (!zip) return {};
  Shared<Bundle> bundle(new Bundle(new State{zip, file, {}}));
  Opened().push_back(bundle.Get());
  return bundle;
}

Bundle::~Bundle() {
  std::erase(Opened(), this);
  for (auto& [path, asset] : state_->assets) DestroyNow(asset);
  zip_discard(state_->zip);
  delete state_;
}

std::optional<std::string> Bundle::Bytes(std::string_view path) {
  constexpr zip_uint64_t most = 64 << 20;  // little that is packed may hold much; the largest real asset has 12 MB
  const auto index = zip_name_locate(state_->zip, std::string(path).c_str(), 0);
  zip_stat_t about;
  if (index < 0 || zip_stat_index(state_->zip, zip_uint64_t(index), 0, &about) || !(about.valid & ZIP_STAT_SIZE) ||
      about.size > most)
    return {};
  zip_file_t* entry = zip_fopen_index(state_->zip, zip_uint64_t(index), 0);
  if (!entry) return {};
  // Room for all that is promised, of which only what is really there is touched. The entry's sum is tested by reading
  // past its end.
  std::string bytes;
  bytes.reserve(about.size);
  char block[65536];
  zip_int64_t n;
  while ((n = zip_fread(entry, block, sizeof block)) > 0 && bytes.size() <= about.size)
    bytes.append(block, std::size_t(n));
  zip_fclose(entry);
  if (n != 0 || bytes.size() != about.size) {
    Log::Error(state_->file + ": damaged entry " + std::string(path));
    return {};
  }
  return bytes;
}

std::vector<std::string> Bundle::Names() const {
  std::vector<std::string> names;
  for (zip_int64_t i = 0, n = zip_get_num_entries(state_->zip, 0); i < n; ++i)
    if (const char* name = zip_get_name(state_->zip, zip_uint64_t(i), 0)) names.emplace_back(name);
  return names;
}

Ref<Asset> Bundle::LoadAny(const std::string& path) {
  if (auto it = state_->assets.find(path); it != state_->assets.end()) return it->second;
  auto reader = Readers().find(Ending(path));
  if (reader == Readers().end()) return {};
  auto bytes = Bytes(path);
  if (!bytes) return {};
  Shared<Bundle> keep(this);  // reading a template may open and close others
  state_->assets[path] = {};  // one that uses itself finds none
  Ref<Asset> asset(reader->second(path, std::move(*bytes)));
  if (!asset) Log::Error(state_->file + ": cannot read " + path);
  return state_->assets[path] = asset;
}

Ref<Asset> FindAsset(const std::string& path) {
  for (std::size_t i = Opened().size(); i-- > 0 && i < Opened().size();)
    if (auto asset = Opened()[i]->LoadAny(path)) return asset;
  return {};
}

// ---- packing --------------------------------------------------------------------------------------------------------
std::string PackBundle(const Pairs& files) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* out = zip_source_buffer_create(nullptr, 0, 0, &error);
  zip_t* zip = zip_open_from_source(out, ZIP_TRUNCATE, &error);
  if (!zip) return {};
  zip_source_keep(out);
  for (auto& [path, bytes] : files) {
    zip_source_t* entry = zip_source_buffer(zip, bytes.data(), bytes.size(), 0);
    const auto index = zip_file_add(zip, path.c_str(), entry, ZIP_FL_OVERWRITE | ZIP_FL_ENC_UTF_8);
    if (index < 0) {
      zip_source_free(entry);  // the archive takes it only with success
      Log::Error("cannot pack " + path);
      continue;
    }
    static constexpr std::string_view packed[] = {".txt", ".prefab", ".asset", ".controller", ".svg", ".xml", ".json"};
    // Pictures, sounds and movies are packed already.
    const bool deflate = std::find(std::begin(packed), std::end(packed), Ending(path)) != std::end(packed);
    zip_set_file_compression(zip, zip_uint64_t(index), deflate ? ZIP_CM_DEFLATE : ZIP_CM_STORE, 6);
    // The same day for all, or the bytes would differ.
    zip_file_set_dostime(zip, zip_uint64_t(index), 0, (40 << 9) | (1 << 5) | 1, 0);
  }
  std::string result;
  zip_stat_t about;
  if (zip_close(zip))
    zip_discard(zip);
  else if (!zip_source_stat(out, &about) && !zip_source_open(out)) {
    result.resize(about.size);
    if (zip_source_read(out, result.data(), result.size()) != zip_int64_t(result.size())) result.clear();
    zip_source_close(out);
  }
  zip_source_free(out);
  return result;
}

// ---- cache ----------------------------------------------------------------------------------------------------------
// A readable part for people, then the sum of the whole address.
static std::string Begin(const std::string& address) {
  const auto slash = address.rfind('/');
  std::string name = address.substr(slash == address.npos ? 0 : slash + 1, 60);
  for (char& c : name)
    if (!std::isalnum(static_cast<unsigned char>(c)) && c != '_' && c != '-') c = '_';
  return name + "." + Hex(Sha256(address)).substr(0, 16) + ".";
}

std::optional<std::uint32_t> SumOfFile(const std::string& path) {
  FILE* f = std::fopen(path.c_str(), "rbe");
  if (!f) return {};
  char block[65536];
  std::uint32_t sum = 0;
  std::size_t n;
  while ((n = std::fread(block, 1, sizeof block, f)) > 0) sum = Crc32({block, n}, sum);
  const bool good = !std::ferror(f);
  std::fclose(f);
  if (!good) return {};
  return sum;
}

BundleCache::BundleCache(std::string folder) : folder_(std::move(folder)) {}

std::string BundleCache::File(const std::string& address, const std::string& version) const {
  return Paths::Cache() + "/" + folder_ + "/" + Begin(address) + Hex(Sha256(version)).substr(0, 16) + ".zip";
}

bool BundleCache::Holds(const std::string& address, const std::string& version) const {
  struct stat about;
  return !stat(File(address, version).c_str(), &about);
}

bool BundleCache::Clear() {
  const std::string folder = Paths::Cache() + "/" + folder_;
  RemoveFile(folder);
  std::error_code e;
  return !std::filesystem::exists(folder, e);
}

void BundleCache::DropOthers(const std::string& address, const std::string& file) const {
  const std::string folder = Paths::Cache() + "/" + folder_, begin = Begin(address);
  for (auto& name : ListFiles(folder))
    if (name.starts_with(begin) && folder + "/" + name != file) RemoveFile(folder + "/" + name);
}

// ---- requests -------------------------------------------------------------------------------------------------------
struct BundleRequest::State {
  BundleCache cache;
  std::string address, version, file, fetched;
  std::uint32_t crc;
  Transfer transfer;
  Shared<Bundle> bundle;
  int status = 0;
  bool done = false, noSpace = false;

  bool IsWhole(const std::string& path) const {
    const auto sum = SumOfFile(path);
    return sum && (!crc || *sum == crc);
  }
};

BundleRequest::BundleRequest(BundleCache& cache, std::string url, std::string address, std::string version,
                             std::uint32_t crc, Pairs headers)
    : state_(new State{cache, std::move(address), std::move(version), {}, {}, crc, {}, {}}) {
  auto& s = *state_;
  s.file = cache.File(s.address, s.version);
  if (cache.Holds(s.address, s.version)) {
    if (s.IsWhole(s.file) && (s.bundle = Bundle::Open(s.file))) {
      s.done = true;
      s.status = 200;
      return;
    }
    Log::Error("a bundle in the cache is damaged and is fetched again: " + s.file);
    RemoveFile(s.file);
  }
  static int count = 0;
  const auto cut = s.file.rfind('/') + 1;
  s.fetched = s.file.substr(0, cut) + "." + s.file.substr(cut) + "." + std::to_string(++count);
  s.transfer = Http::Send({.url = std::move(url), .headers = std::move(headers), .file = s.fetched});
}

BundleRequest::~BundleRequest() {
  if (state_ && !state_->done) RemoveFile(state_->fetched);  // it may have come since the last look
  delete state_;
}

bool BundleRequest::Poll() {
  if (!state_ || state_->done) return true;
  auto& s = *state_;
  if (!s.transfer.Done()) return false;
  s.done = true;
  s.status = s.transfer.Status();
  s.noSpace = s.transfer.NoSpace();
  if (!s.transfer.Good()) return true;
  if (s.IsWhole(s.fetched) && !std::rename(s.fetched.c_str(), s.file.c_str()) && (s.bundle = Bundle::Open(s.file))) {
    s.cache.DropOthers(s.address, s.file);
    return true;
  }
  Log::Error("not the bundle that was asked for: " + s.address);
  RemoveFile(s.fetched);
  RemoveFile(s.file);
  return true;
}

bool BundleRequest::Answered() const { return !state_ || state_->done || state_->transfer.Answered(); }

float BundleRequest::Progress() const { return !state_ || state_->done ? 1 : state_->transfer.Progress(); }

int BundleRequest::Status() const { return state_ ? state_->status : 0; }

const std::string& BundleRequest::Error() const {
  static const std::string none;
  return state_ ? state_->transfer.Error() : none;
}

bool BundleRequest::NoSpace() const { return state_ && state_->noSpace; }

const Pairs& BundleRequest::Headers() const {
  static const Pairs none;
  return state_ ? state_->transfer.Headers() : none;
}

Shared<Bundle> BundleRequest::Take() { return state_ ? std::exchange(state_->bundle, {}) : Shared<Bundle>(); }
}  // namespace engine
