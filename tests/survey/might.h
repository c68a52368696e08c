// Whether equal might wins equally often, however it was come by.
#pragma once

namespace battle {

int CheckMight();  // prints what it finds, and returns the number of aims missed

}  // namespace battle
