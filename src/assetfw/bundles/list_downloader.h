#pragma once
#include "assetfw/http_connection.h"

namespace Brisklet {
// Fetches lists of bundles.
class AssetBundleListDownloader : public Downloader {
 public:
  using Downloader::Downloader;

  explicit AssetBundleListDownloader(Downloader hooks) : Downloader(std::move(hooks)) {}

  struct Reply : Verdict {
    AssetBundleList list;
  };

  // What is no list counts as a failed download. timeoutSec 0: it may take for ever.
  TaskOf<Reply> DownloadAssetBundleList(std::string url, double timeoutSec) const;
};
}  // namespace Brisklet
