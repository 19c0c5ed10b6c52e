#pragma once
#include <string>
void Note(std::string what);                             // what the client has asked its neighbours for
