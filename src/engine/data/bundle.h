#pragma once
// Bundles of assets: opened, cached and fetched.
#include <optional>

#include "engine/data/http.h"

namespace engine {
class Picture; class Controller;

class Asset : public Entity {};                              // reads none once its bundle is released
struct PictureAsset : Asset { Shared<Picture> picture; };                          // .png .svg .webp; stays drawable after the release
struct TemplateAsset : Asset { Ref<Object> root; ~TemplateAsset() override; };      // .prefab: markup; Copy(asset->root, parent)
struct ControllerAsset : Asset { Shared<Controller> controller; };                 // .controller
struct TextAsset : Asset { std::string text; };                                    // .txt .bytes
struct DataAsset : Asset {                                                         // .asset: markup of one record, as in resources/data
  const TypeInfo* type = nullptr; void* record = nullptr;
  template <class T> T* As() const { return type && type->Is(TypeOf<T>()) ? static_cast<T*>(record) : nullptr; }
  ~DataAsset() override;
};
using AssetReader = Asset* (*)(const std::string& path, std::string bytes);        // null: damaged
void SetAssetReader(std::string_view ending, AssetReader);

class Bundle : public Counted {                              // a ZIP file; its last handle releases it and its assets
 public:
  template <class T> Ref<T> Load(const std::string& path) { return Ref<T>(dynamic_cast<T*>(LoadAny(path).Get())); }   // none: absent, damaged or of another type
  Ref<Asset> LoadAny(const std::string& path);
  std::optional<std::string> Bytes(std::string_view path);
  std::vector<std::string> Names() const;
  static Shared<Bundle> Open(const std::string& file);       // none: not a bundle
  ~Bundle() override;
 private:
  struct State; State* state_;
  explicit Bundle(State* s) : state_(s) {}
};
Ref<Asset> FindAsset(const std::string& path);               // in all open bundles; none: no bundle holds it
std::string PackBundle(const Pairs& files);                  // path and bytes; the same files give the same bytes everywhere
class BundleCache {                                          // below Paths::Cache()
 public:
  explicit BundleCache(std::string folder);
  bool Holds(const std::string& address, const std::string& version) const;
  bool Clear();
 private:
  friend class BundleRequest;
  std::string File(const std::string& address, const std::string& version) const;
  void DropOthers(const std::string& address, const std::string& file) const;
  std::string folder_;
};
class BundleRequest {                                        // move-only; dropping it aborts
 public:
  BundleRequest(BundleCache&, std::string url, std::string address, std::string version, std::uint32_t crc, Pairs headers = {});
  BundleRequest(BundleRequest&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}
  BundleRequest& operator=(BundleRequest&& o) noexcept { std::swap(state_, o.state_); return *this; }
  ~BundleRequest();
  bool Poll();                                               // true when done; then the cache holds it already
  bool Answered() const; float Progress() const; int Status() const; const std::string& Error() const; bool NoSpace() const;
  const Pairs& Headers() const;
  Shared<Bundle> Take();                                     // none with status 2xx: wrong sum, or no bundle
 private:
  struct State; State* state_ = nullptr;
};
}  // namespace engine
