// Large buffers take large pages. A reply with all tables passes through buffers of 20 to 80 MB, and touching fresh memory 4 KB at a time
// costs several times as much as reading the JSON in it.
#include <sys/mman.h>
#include <cstdint>
#include <cstdlib>
#include <new>

#if !__has_feature(address_sanitizer)                        // which brings its own
void* operator new(std::size_t size) {
  void* p = std::malloc(size ? size : 1);
  if (!p) throw std::bad_alloc();
  constexpr std::uintptr_t page = 2u << 20;
  if (size >= 2 * page) {
    const std::uintptr_t from = (reinterpret_cast<std::uintptr_t>(p) + page - 1) & ~(page - 1), to = (reinterpret_cast<std::uintptr_t>(p) + size) & ~(page - 1);
    if (to > from) madvise(reinterpret_cast<void*>(from), to - from, MADV_HUGEPAGE);
  }
  return p;
}
void operator delete(void* p) noexcept { std::free(p); }
void operator delete(void* p, std::size_t) noexcept { std::free(p); }
#endif
