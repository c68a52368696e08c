// What most tests here include. It only saves time: each file still includes what it uses.
#pragma once
#include <gmock/gmock.h>

#include "tests/battle/field.h"
