#pragma once

// For whoever waits until a screen has all its pictures.
namespace LoadsWatch {
// Whether AssetBundleManager is fetching anything.
bool IsBusy();
}  // namespace LoadsWatch
