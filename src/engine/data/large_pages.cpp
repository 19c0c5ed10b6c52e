// Memory on large pages. Master data passes through buffers of 20 to 80 MB and ends in half a million small texts;
// touching fresh memory 4 KB at a time costs several times as much as reading the JSON.
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#include <cstdint>
#include <cstdlib>
#include <new>

#if !__has_feature(address_sanitizer)  // which brings its own
namespace {
constexpr std::uintptr_t page = 2u << 20;
std::uintptr_t heapEnd = 0;  // up to here the heap is on large pages

// The heap grows in steps that hold some of them. Naming one of these switches off that the library finds the others by
// itself.
const bool heapIsSet =
    mallopt(M_TOP_PAD, 8 << 20) && mallopt(M_MMAP_THRESHOLD, 16 << 20) && mallopt(M_TRIM_THRESHOLD, 32 << 20);

void UseLargePages(std::uintptr_t from, std::uintptr_t to) {
  from = (from + page - 1) & ~(page - 1);
  to &= ~(page - 1);
  if (to > from) madvise(reinterpret_cast<void*>(from), to - from, MADV_HUGEPAGE);
}
}  // namespace

void* operator new(std::size_t size) {
  void* p = std::malloc(size ? size : 1);
  if (!p) throw std::bad_alloc();
  const auto from = reinterpret_cast<std::uintptr_t>(p), to = from + size;
  if (size >= 2 * page)
    UseLargePages(from, to);
  else if (to > heapEnd)
    if (const auto end = reinterpret_cast<std::uintptr_t>(sbrk(0)); to <= end) {
      UseLargePages(to, end);
      heapEnd = end;
    }
  return p;
}

void operator delete(void* p) noexcept { std::free(p); }

void operator delete(void* p, std::size_t) noexcept { std::free(p); }
#endif
