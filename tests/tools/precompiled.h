// What most tests here include. It only saves time: each file still includes what it uses.
#pragma once
#include "tests/app/app_test.h"
#include "tests/ui/every_view.h"
