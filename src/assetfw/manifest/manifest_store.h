#pragma once
#include "assetfw/facade.h"

namespace Brisklet {
// The runtime manifest, a small file that names the lists in use, and the build's own manifest.
class AppManifestStore {
 public:
  AppManifestStore();

  // A missing or damaged file becomes the default.
  void ReloadFromStorage();

  bool Update(const RuntimeManifestObject& updated);

  // Forgets the file.
  void RestoreDefault();

  std::map<std::string, std::string> Parameters() const;

  RuntimeManifestObject runtimeManifest;
  BuildManifestObject buildManifest;

 private:
  std::map<std::string, std::string> buildParamDict_;
};
}  // namespace Brisklet
