#pragma once
// Bundles of assets: opened, cached and fetched.
#include <optional>

#include "engine/data/http.h"

namespace engine {
class Picture;
class Controller;

// Reads none once its bundle is released.
class Asset : public Entity {};

// .png .svg .webp; stays drawable after the release.
struct PictureAsset : Asset {
  Shared<Picture> picture;
};

// .prefab: markup; Copy(asset->root, parent).
struct TemplateAsset : Asset {
  Ref<Object> root;
  ~TemplateAsset() override;
};

// .controller.
struct ControllerAsset : Asset {
  Shared<Controller> controller;
};

// .txt .bytes.
struct TextAsset : Asset {
  std::string text;
};

// .asset: markup of one record, as in resources/data.
struct DataAsset : Asset {
  const TypeInfo* type = nullptr;
  void* record = nullptr;

  template <class T>
  T* As() const {
    return type && type->Is(TypeOf<T>()) ? static_cast<T*>(record) : nullptr;
  }

  ~DataAsset() override;
};

// Null: damaged.
using AssetReader = Asset* (*)(const std::string& path, std::string bytes);

void SetAssetReader(std::string_view ending, AssetReader);

// A ZIP file; its last handle releases it and its assets.
class Bundle : public Counted {
 public:
  // None: absent, damaged or of another type.
  template <class T>
  Ref<T> Load(const std::string& path) {
    return Ref<T>(dynamic_cast<T*>(LoadAny(path).Get()));
  }

  Ref<Asset> LoadAny(const std::string& path);
  std::optional<std::string> Bytes(std::string_view path);
  std::vector<std::string> Names() const;

  // None: not a bundle.
  static Shared<Bundle> Open(const std::string& file);

  ~Bundle() override;

 private:
  struct State;
  State* state_;

  explicit Bundle(State* s) : state_(s) {}
};

// In all open bundles; none: no bundle holds it.
Ref<Asset> FindAsset(const std::string& path);

// Path and bytes; the same files give the same bytes everywhere.
std::string PackBundle(const Pairs& files);

// Below Paths::Cache().
class BundleCache {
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

// move-only; dropping it aborts.
class BundleRequest {
 public:
  BundleRequest(BundleCache&, std::string url, std::string address, std::string version, std::uint32_t crc,
                Pairs headers = {});

  BundleRequest(BundleRequest&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}

  BundleRequest& operator=(BundleRequest&& o) noexcept {
    std::swap(state_, o.state_);
    return *this;
  }

  ~BundleRequest();

  // True when done; then the cache holds it already.
  bool Poll();

  bool Answered() const;
  float Progress() const;
  int Status() const;
  const std::string& Error() const;
  bool NoSpace() const;
  const Pairs& Headers() const;

  // None with status 2xx: wrong sum, or no bundle.
  Shared<Bundle> Take();

 private:
  struct State;
  State* state_ = nullptr;
};
}  // namespace engine
