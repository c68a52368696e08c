// Whether the hints that heroes give before battles help whoever follows them.
#pragma once

namespace battle {

int CheckAdvice();  // prints by how much, and returns the number of hints that don't help

}  // namespace battle
