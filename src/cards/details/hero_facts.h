#pragma once
#include <string>

// The facts of a hero's profile as a card's details and the profile page write them.
namespace HeroFacts {
// "04-09" is "4/9". Any other text stays as it is.
std::string Birthday(const std::string& monthAndDay);

// "172" is "172cm". Some keep theirs a secret, in words: these get no unit.
std::string WithUnit(const std::string& value, const char* unit);
}  // namespace HeroFacts
