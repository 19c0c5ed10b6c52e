#include "ui/modal.h"

REGISTER(Modal, TouchCatcher)
