#pragma once
#include "app/common_utility.h"

// Small operations on maps and objects.
namespace Extentions {
// A value that the key has already is replaced.
template <class Map>
void TryAddValue(Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
  map.insert_or_assign(key, std::move(value));
}

// The object's component of that class, added when it has none.
template <class T>
Ref<T> TryAddComonent(Ref<Object> object) {
  return object->GetOrAdd<T>();
}
}  // namespace Extentions

namespace ExTransform {
// Gone at the end of the frame.
inline void RemoveChildren(Ref<Object> object) { CommonUtility::DestroyAllChilds(object); }

// A child of that name comes before anything deeper; then the children are searched in their order.
inline Ref<Object> FindRecursive(Ref<Object> object, std::string_view childName) {
  return object->FindBelow(childName);
}

inline bool TryFindRecursive(Ref<Object> object, std::string_view childName, Ref<Object>& found) {
  found = FindRecursive(object, childName);
  return bool(found);
}
}  // namespace ExTransform
