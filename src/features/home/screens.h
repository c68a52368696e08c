// Opens a screen of another feature, by a record of what it is opened with. The feature says in its view's own file how
// the record becomes a view:
//
//   static const bool provided = Screens::Provide<screen::RechargeShop>(
//       [](const screen::RechargeShop&) { return &ViewManager::Show<ViewRechargeShop>(); });
//
// For a screen that nobody provides, a toast tells the player that it is not open yet.
#pragma once
#include <functional>

#include "ui/view.h"

namespace features {

namespace screen {
struct RechargeShop {};
}  // namespace screen

class Screens {
 public:
  template <class Asked>
  using Opener = std::function<ui::View*(const Asked&)>;

  // Replaces the provider before; an empty one takes it away.
  template <class Asked>
  static bool Provide(Opener<Asked> open) {
    OpenerOf<Asked>() = std::move(open);
    return true;
  }
  // Null when no view has opened.
  template <class Asked>
  static ui::View* Open(const Asked& asked) {
    return OpenerOf<Asked>() ? OpenerOf<Asked>()(asked) : TellNotOpenYet();
  }

 private:
  static std::nullptr_t TellNotOpenYet();
  template <class Asked>
  static Opener<Asked>& OpenerOf() {
    static Opener<Asked> opener;
    return opener;
  }
};

}  // namespace features
