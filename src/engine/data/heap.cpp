// How the heap takes memory from the system, and when it gives it back.
//
// It grows on large pages. Master data passes through buffers of 20 to 80 MB and ends in half a million small texts;
// touching fresh memory 4 KB at a time costs several times as much as reading the JSON.
//
// It shrinks once in each scene, when that has settled: until then the new scene fills the gaps that the old one left.
// Without a graphics card those are large, since textures lie in the heap too.
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <new>
#include <utility>
#include "engine/core.h"
#include "engine/core/scene_watch.h"

#if !__has_feature(address_sanitizer)  // which brings its own
namespace {
constexpr std::uintptr_t page = 2u << 20;
constexpr int ownMapping = 16 << 20;  // blocks of this size lie outside the heap

std::uintptr_t HeapEnd() { return reinterpret_cast<std::uintptr_t>(sbrk(0)); }

const std::uintptr_t heapStart = (HeapEnd() + page - 1) & ~(page - 1);
std::atomic<std::uintptr_t> advisedEnd = 0;  // up to here the system has been told which pages to use

// The heap grows in large steps: what the rasteriser takes from a new one before we do lies on small pages. Naming one
// of these switches off that the library finds the others by itself. All threads share one heap: that of a movie's
// thread would keep 25 MB for good.
const bool heapIsSet = mallopt(M_TOP_PAD, 32 << 20) && mallopt(M_MMAP_THRESHOLD, ownMapping) &&
                       mallopt(M_TRIM_THRESHOLD, 48 << 20) && mallopt(M_ARENA_MAX, 1);

void UseLargePages(std::uintptr_t from, std::uintptr_t to) {
  from = (from + page - 1) & ~(page - 1);
  to &= ~(page - 1);
  if (to > from) madvise(reinterpret_cast<void*>(from), to - from, MADV_HUGEPAGE);
}

void GiveGapsBack() {
  malloc_trim(0);
  // On large pages the system would fill them again by and by.
  advisedEnd = HeapEnd();
  if (advisedEnd > heapStart) madvise(reinterpret_cast<void*>(heapStart), advisedEnd - heapStart, MADV_NOHUGEPAGE);
}

void ShrinkInSettledScene() {
  constexpr double settledAfter = 2;  // seconds
  static engine::SceneWatch scene;
  static double due = 0;        // 0: done
  static std::size_t used = 0;  // bytes, at the last look
  if (scene.Changed()) due = engine::Clock::realTime + settledAfter;
  if (due == 0 || engine::Clock::realTime < due) return;
  const std::size_t before = std::exchange(used, mallinfo2().uordblks);
  const bool stillLoads = used > before + 2 * page;  // then it fills the gaps itself
  due = stillLoads ? engine::Clock::realTime + settledAfter : 0;
  if (!stillLoads) GiveGapsBack();
}

const engine::Loop::Hook shrink(engine::Phase::Draw, &ShrinkInSettledScene, 10);
}  // namespace

void* operator new(std::size_t size) {
  void* p = std::malloc(size ? size : 1);
  if (!p) throw std::bad_alloc();
  const auto from = reinterpret_cast<std::uintptr_t>(p), to = from + size;
  if (size >= ownMapping)
    UseLargePages(from, to);
  else if (to > advisedEnd)
    if (const std::uintptr_t end = HeapEnd(); to <= end) {
      UseLargePages(to, end);
      advisedEnd = end;
    }
  return p;
}

void operator delete(void* p) noexcept { std::free(p); }

void operator delete(void* p, std::size_t) noexcept { std::free(p); }
#endif
