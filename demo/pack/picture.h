#pragma once
// Drawings become pictures: SVG in, PNG out. A drawing may be a template, whose {column} a table's row fills in.
#include <string>
#include "server/master.h"

namespace pack {
using demo::Table;

// {column}, {column:4} to four digits, {column:_} with "_" for "/", {column:/} up to the "/".
std::string Fill(const std::string& text, const Table::Row& row);

// Kept; "" when there is none.
const std::string& Contents(const std::string& file);

// A sum over the drawing and everything that it refers to, down to the last piece.
std::string PictureSum(const std::string& file, const Table::Row& row);

// The first drawing that it refers to and that is not there, or nothing.
std::string MissingPiece(const std::string& file, const Table::Row& row);

// The first element that it shows and that its own drawing, or another one, does not have: "LANTERN.svg#m", or nothing.
std::string MissingElement(const std::string& file, const Table::Row& row);

// The first drawing that it refers to and that shows others in turn, or nothing. Those others would stay blank.
std::string NestedPiece(const std::string& file, const Table::Row& row);

// A PNG; throws std::runtime_error.
std::string DrawPicture(const std::string& file, const Table::Row& row);
}  // namespace pack
