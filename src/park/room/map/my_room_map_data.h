#pragma once
#include <vector>

// The floor or the wall of the room as rows and columns of cells.
class MyRoomMapData {
 public:
  struct GridData {
    bool ContainObject = false;
  };

  MyRoomMapData() = default;

  // All cells are free.
  MyRoomMapData(int rows, int columns) : RowSize(rows), ColumnSize(columns), MapGridData(std::size_t(rows * columns)) {}

  int RowSize = 0, ColumnSize = 0;

  bool IsValid(int row, int column) const { return row >= 0 && row < RowSize && column >= 0 && column < ColumnSize; }

  // The cell must be valid.
  GridData& operator()(int row, int column) { return MapGridData[IndexOf(row, column)]; }

  // A cell of the block lies outside the map or holds an object.
  bool IsContainObject(int row, int column, int rows, int columns) const {
    for (int r = row; r < row + rows; ++r)
      for (int c = column; c < column + columns; ++c)
        if (!IsValid(r, c) || MapGridData[IndexOf(r, c)].ContainObject) return true;
    return false;
  }

  // Marks the cells of the block that lie on the map.
  void WriteObjectStatus(int row, int column, int rows, int columns, bool contain) {
    for (int r = row; r < row + rows; ++r)
      for (int c = column; c < column + columns; ++c)
        if (IsValid(r, c)) (*this)(r, c).ContainObject = contain;
  }

 private:
  std::size_t IndexOf(int row, int column) const { return std::size_t(row * ColumnSize + column); }

  std::vector<GridData> MapGridData;  // row by row
};
