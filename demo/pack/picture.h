#pragma once
// Drawings become pictures: SVG in, PNG out. A drawing may be a template, whose {column} a table's row fills in.
#include "server/master.h"
#include <string>

namespace pack {
using demo::Table;

std::string Fill(const std::string& text, const Table::Row& row);            // {column}, {column:4} to four digits, {column:_} with "_" for "/", {column:/} up to the "/"
const std::string& Contents(const std::string& file);        // kept; "" when there is none

// A sum over the drawing and everything that it refers to, down to the last piece.
std::string PictureSum(const std::string& file, const Table::Row& row);
std::string MissingPiece(const std::string& file, const Table::Row& row);    // the first drawing that it refers to and that is not there, or nothing
std::string DrawPicture(const std::string& file, const Table::Row& row);     // a PNG; throws std::runtime_error
}  // namespace pack
