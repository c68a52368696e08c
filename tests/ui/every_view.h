// Every view has a sample or several, beside its other tests. A sample fills a view that has just been made:
//
//   SAMPLE(ViewMail, WithGift) { view.SetInfo(MailWithGift()); }
//
// One test in each room opens each sample in two languages, lets it start, writes its picture and closes it. It fails
// on a view without a sample, a logged error, an unknown sprite, a text that is missing or stands in the template
// itself, texts that touch, a view that shows nothing or has nothing to play, a button in the lower margin of a phone,
// and a view that stays or leaves input locked.
// ONLY_VIEWS=ViewMail,ViewBackPack in the environment narrows it to those, and PICTURE_SIZE=1600x720 changes the
// window.
#pragma once
#include "tests/ui/pictures.h"
#include "ui/view_manager.h"

namespace ui {

struct ViewSample {
  std::type_index type;
  std::string name;
  engine::Object& (*open)();

  static std::vector<ViewSample>& All() {
    static std::vector<ViewSample> all;
    return all;
  }
  template <class T, void (*Fill)(T&)>
  static bool Add(std::string name) {
    All().push_back({typeid(T), std::move(name), []() -> engine::Object& {
                       T& view = ViewManager::Show<T>();
                       Fill(view);
                       return view.GetObject();
                     }});
    return true;
  }
};

class EveryView : public PictureTest {
 protected:
  // The views of one namespace: "features". A room with many checks them in parts, which can run side by side.
  static void CheckViewsOf(const std::string& room, int part = 0, int parts = 1);

 private:
  static void CheckSample(const ViewSample& sample, const std::string& picture);
};

}  // namespace ui

#define SAMPLE(Class, Name)                                                \
  static void Sample##Class##Name(Class& view);                            \
  [[maybe_unused]] static const bool sampled##Class##Name =                \
      ::ui::ViewSample::Add<Class, Sample##Class##Name>(#Class "_" #Name); \
  static void Sample##Class##Name([[maybe_unused]] Class& view)
