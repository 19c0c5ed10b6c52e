#pragma once
#include "assetfw/http_connection.h"

namespace Brisklet {
class AssetBundleLoader;

// Fetches bundles into the cache before they are needed, several at a time. The loader must outlive the run.
class AssetBundlePreloader : public Downloader {
 public:
  using Downloader::Downloader;

  explicit AssetBundlePreloader(Downloader hooks) : Downloader(std::move(hooks)) {}

  static Task Preload(AssetBundleLoader* loader, PreloadList preloadList, PreloadListeners listeners,
                      int maxParallelCount);

  // Fetches the list first; the time limit is for that.
  Task Preload(AssetBundleLoader* loader, std::string listUrl, PreloadListeners listeners, int maxParallelCount,
               double timeoutSec) const;
};
}  // namespace Brisklet
