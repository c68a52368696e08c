// Whether levels ask for different armies, and the Ring for none in particular.
#pragma once

namespace battle {

int CheckMixes();  // returns the number of aims that are missed

}  // namespace battle
