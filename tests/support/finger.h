#pragma once
#include "tools/finger.h"
