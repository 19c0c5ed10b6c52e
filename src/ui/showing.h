#pragma once
#include "app/engine.h"

// Choosing which of several objects is seen, and waiting for one to come or go.

// Templates mark the objects of a kind by a word in their names.
bool NameHas(Ref<Object> object, std::string_view word);

// Shows the one at that index and hides the others; all are hidden for -1. Entries that are none are passed over.
void ShowOnly(const std::vector<Ref<Object>>& objects, int index);

// Shows this one, which may be none, and hides the others.
void ShowOnly(const std::vector<Ref<Object>>& objects, Ref<Object> shown);

// The same among the children of an object that may be absent. Returns the child; none when there is no such one.
Ref<Object> ShowOnlyChild(Ref<Object> parent, int index);

// Hides the image until the picture of that asset has come.
void ShowWhenLoaded(Ref<Image> image, const std::string& path);

Task UntilShown(Ref<Object> object);

// Also ends when the object is gone.
Task UntilHidden(Ref<Object> object);
