// The order in which scenes and panels start, change and go.
#include <gtest/gtest.h>
#include <filesystem>
#include "app/app_scene_manager.h"
#include "app/panel_base.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "neighbours.h"

static Lasting<std::string> notes, reply;
void Note(std::string what) { *notes += (notes->empty() ? "" : ", ") + what; }
std::string NextReply() { return *reply; }
