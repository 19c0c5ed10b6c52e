// Memory in large pages. A reply with all tables passes through buffers of 20 to 80 MB and becomes hundreds of thousands of texts, and touching
// fresh memory 4 KB at a time costs more than reading the JSON in it.
#include <malloc.h>
#include <sys/mman.h>
#include <cstdint>
#include <cstdlib>
#include <new>

#if !__has_feature(address_sanitizer)                        // which brings its own allocator
static constexpr std::size_t page = 2u << 20;
static void UseLargePages(void* memory, std::size_t size) {
  const auto from = (reinterpret_cast<std::uintptr_t>(memory) + page - 1) & ~(page - 1), to = (reinterpret_cast<std::uintptr_t>(memory) + size) & ~(page - 1);
  if (to > from) madvise(reinterpret_cast<void*>(from), to - from, MADV_HUGEPAGE);
}

// The first part of the heap, where all small things go: asked for as one piece, marked and given back. It takes no memory until it is used.
static const bool isHeapReady = [] {
  constexpr std::size_t heap = 32 * page;
  mallopt(M_MMAP_THRESHOLD, 2 * heap); mallopt(M_TRIM_THRESHOLD, 2 * heap);
  void* all = std::malloc(heap);
  UseLargePages(all, heap); std::free(all);
  return mallopt(M_MMAP_THRESHOLD, 2 * page) == 1;           // larger ones come and go by themselves
}();

void* operator new(std::size_t size) {
  void* memory = std::malloc(size ? size : 1);
  if (!memory) throw std::bad_alloc();
  if (size >= 2 * page) UseLargePages(memory, size);
  return memory;
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
#endif
