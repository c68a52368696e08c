/*
 * Runs an object pool on a small test scene and checks its growth, its order of reuse and its
 * cleanup. Each Spark reports its pool callbacks to the stage under a number given by the prepare
 * function, so Told() shows which object was used and when. The pool parents idle objects to the
 * "Effects" object, but keeps track of its own objects wherever they are moved.
 */
#include "core/pool.h"

#include "engine/scene/type.h"
#include "tests/engine/scene/stage.h"

namespace core {

struct Spark : engine::Component, IPoolObject {
  int record = 0;
  void OnCreateObject() override {
    Tell("created");
    GetObject().SetActive(false);
  }
  void OnGainObject() override {
    Tell("gained");
    GetObject().SetActive(true);
  }
  void OnReturnObject() override {
    Tell("returned");
    GetObject().SetActive(false);
  }
  void Tell(std::string_view what) const { engine::Stage::Tell(fmt::format("{} {}", what, record)); }
};
COMPONENT(Spark, engine::Component)

namespace {

using engine::Object;

class Pool : public engine::Stage {
 protected:
  Pool() {
    Object& map = Object::Make("map");
    map.tag = "BattleMap";
    root = &Object::Make("Effects", &map);
    // Every template read yields this one-component prefab, so no resource file is needed. The
    // destructor puts the real reader back and forgets the templates, as both outlive the fixture.
    engine::Templates::read = [](std::string_view) { return R"({"name":"spark","components":[{"type":"Spark"}]})"; };
  }
  ~Pool() override {
    engine::Templates::read = engine::Templates::ReadResource;
    engine::Templates::Forget();
  }
  // prepare runs before OnCreateObject, which is why "created 1" already shows the number. It
  // captures the fixture, so a pool must not grow after the fixture is gone.
  PoolObjChunk<Spark> Make(int minNum, int maxNum) {
    return {{.prefab = engine::Template("Spark"),
             .name = "Flash",
             .root = "Effects",
             .prepare = [this](Spark& spark) { spark.record = ++made; }},
            minNum,
            maxNum};
  }
  Object* root;
  int made = 0;
};

TEST_F(Pool, GrowsByTwoWhileAllAreInUse) {
  // The maximum is compared before growing, not after. With 1 and 4, the second request grows the
  // pool from 1 to 3, and the fourth finds 3 below 4 and grows it to 5; the sixth gets nothing.
  const struct {
    int minNum, maxNum;
    std::vector<int> totals;  // the pool's size after each request; one more request gets nothing
  } cases[] = {{1, 4, {1, 3, 3, 5, 5}}, {0, 2, {2, 2}}, {0, 0, {}}, {3, 3, {3, 3, 3}}};
  for (const auto& [minNum, maxNum, totals] : cases) {
    PoolObjChunk<Spark> pool = Make(minNum, maxNum);
    EXPECT_EQ(pool.TotalCount(), minNum);
    for (int active = 0; int total : totals) {
      EXPECT_TRUE(pool.GainObject());
      EXPECT_EQ(pool.TotalCount(), total);
      EXPECT_EQ(pool.ActiveCount(), ++active);
    }
    EXPECT_FALSE(pool.GainObject());
    EXPECT_EQ(pool.TotalCount(), totals.empty() ? 0 : totals.back());
  }
}

TEST_F(Pool, HandsOutWhatCameBackFirst) {
  PoolObjChunk<Spark> pool = Make(2, 2);
  Spark *first = pool.GainObject(), *second = pool.GainObject();
  EXPECT_EQ(Told(), "created 1 created 2 gained 1 gained 2");
  // Moved away on purpose: returning must bring the object back under the root.
  first->GetObject().SetParent(nullptr);
  pool.ReturnObject(*second);
  pool.ReturnObject(*first);
  EXPECT_EQ(first->GetObject().Parent(), root);
  EXPECT_EQ(first->GetObject().name, "~~Flash");
  // The idle objects form a queue, so the second Spark, returned first, is also the first to go
  // out.
  EXPECT_EQ(pool.GainObject(), second);
  EXPECT_EQ(pool.GainObject(), first);
  EXPECT_EQ(Told(), "returned 2 returned 1 gained 2 gained 1");
}

TEST_F(Pool, DestroysOnlyWhatItIsTold) {
  PoolObjChunk<Spark> pool = Make(1, 4);
  // Enlarge takes the wanted total, not an increase. It may pass the maximum of 4, and a total
  // below the present one changes nothing.
  pool.Enlarge(5);
  pool.Enlarge(2);
  EXPECT_EQ(pool.TotalCount(), 5);
  Spark* used = pool.GainObject();
  // Shrink destroys the four idle objects and spares the one in use; Clear further down destroys
  // that one too, although it has left the root.
  pool.Shrink();
  Play(1);
  EXPECT_EQ(pool.TotalCount(), 1);
  EXPECT_EQ(root->Children().size(), 1u);
  used->GetObject().SetParent(nullptr);
  engine::Ref<Spark> left = used;
  pool.Clear();
  Play(1);
  EXPECT_FALSE(left);
}

TEST_F(Pool, OutlivesItsScene) {
  PoolObjChunk<Spark> pool = Make(1, 1);
  root->Parent()->DestroyNow();
  // The pooled objects went down with the map. The pool must answer with null instead of a dead
  // object, and Clear must cope with them as well.
  EXPECT_FALSE(pool.GainObject());
  EXPECT_THROW(Make(1, 1), std::runtime_error);
  pool.Clear();
}

}  // namespace
}  // namespace core
