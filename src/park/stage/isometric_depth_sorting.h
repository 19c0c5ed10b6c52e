#pragma once
#include <list>

#include "app/singleton.h"

namespace utility {
// Which renderers at and below an object are given their order.
ENUM(IsometricSortingtRenderer, ALL, SPRITE, MESH)

// Something that is drawn right over a node.
struct IsometricSortingChildData {
  int Length = 0;
  Ref<Object> Go;
  std::vector<Ref<engine::Renderer>> Renderer;
  int Priority = 0;  // the lowest lies on top
};

// An object and the cells that it covers.
struct IsometricSortingData {
  int Row = 0, Column = 0, RowSize = 0, ColumnSize = 0;
  Ref<Object> Go;
  std::vector<IsometricSortingData*> dependency;  // what must be drawn over it
  std::vector<IsometricSortingChildData> Children;
  bool isVisited = false;
  std::vector<Ref<engine::Renderer>> Renderer;
};

// Orders the objects of the room by the cells that they cover, at the end of a frame in which one has changed.
class IsometricDepthSorting : public SingletonMonoBehavior<IsometricDepthSorting> {
 public:
  FIELDS()

  // Nothing for an object that is absent or known already.
  void Add(int row, int column, int rowSize, int columnSize, Ref<Object>, IsometricSortingtRenderer);

  void Remove(Ref<Object>);

  // False, like the next two, for an object that was never added.
  bool UpdatePosition(int row, int column, Ref<Object>);

  bool UpdateSize(int rowSize, int columnSize, Ref<Object>);
  bool UpdateData(int row, int column, int rowSize, int columnSize, Ref<Object>);
  void AddToChild(Ref<Object> parent, Ref<Object> child, int length, IsometricSortingtRenderer, int priority);
  void RemoveChild(Ref<Object> parent, Ref<Object> child);

  // Asks for a sort although nothing has changed.
  void DoSorting();

 protected:
  void OnLateUpdate() override;

 private:
  IsometricSortingData* NodeOf(Ref<Object>);
  void Register(IsometricSortingData);
  static void Visit(IsometricSortingData&, int& number);

  std::list<IsometricSortingData> sortingList;  // in the order in which they came; nodes point at each other
  bool isNeedSort = false;
  int sortObjectNum = 0;  // the highest order that is handed out
};
}  // namespace utility
