// Everything the game is drawn with, on pages: ./play --scene gallery. What stands on them is told by their templates
// (resources/Prefab/Gallery/) and by the small components below.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/buttons.h"

namespace tools {

struct Page {
  engine::Ref<engine::Toggle> tab;
  engine::Template content;  // widgets
  engine::Template world;    // what is seen behind them
};
RECORD(Page, (tab, content, world))

class Gallery : public engine::Component {
 public:
  std::vector<Page> FIELD(pages);
  PART(engine::Object, stage);  // holds the content of the open page

  void Started() override;

 private:
  void Open(const Page& page);
  engine::Ref<engine::Object> mWorld;
  std::string mWorldPath;
};

// A row of tiles in one quality colour.
class IconShelf : public engine::Component {
 public:
  engine::Template FIELD(tile);  // its child "icon" shows them
  engine::Colour FIELD(colour);
  std::vector<std::string> FIELD(icons);

  void Created() override;
};

// All units there are, in rows over the ground, the tallest behind.
class Parade : public engine::Component {
 public:
  float FIELD(width, 40);  // of a row
  float FIELD(depth, 4);   // between rows of ordinary people
  void Started() override;
};

// A button that makes every figure of the scene play the clip of its name, and stand easy after it.
class ClipButton : public engine::Component {
 public:
  std::string FIELD(clip);
  void Started() override;
};

}  // namespace tools
