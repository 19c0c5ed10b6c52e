#pragma once
#include "assetfw/facade.h"

namespace Brisklet {
// The runtime manifest, a small file that names the lists in use, and the build's own manifest.
class AppManifestStore {
 public:
  AppManifestStore();
  void ReloadFromStorage();                            // a missing or damaged file becomes the default
  bool Update(const RuntimeManifestObject& updated);
  void RestoreDefault();                               // forgets the file
  std::map<std::string, std::string> Parameters() const;

  RuntimeManifestObject runtimeManifest;
  BuildManifestObject buildManifest;

 private:
  std::map<std::string, std::string> buildParamDict_;
};
}  // namespace Brisklet
