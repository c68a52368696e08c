// A figure in the world: assembled from simple solids by its file (model_data.h), moved by named clips.
#pragma once
#include "engine/draw/material.h"
#include "engine/draw/model_data.h"
#include "engine/draw/visible.h"

namespace engine {

class Model : public Visible {
 public:
  Model();

  // Shows a file below resources/Models. Clips that played and objects that were attached before are forgotten.
  void SetModel(const std::string& name);
  void SetData(std::shared_ptr<const ModelData> data);
  const ModelData* Data() const { return mData.get(); }

  // The colours of a side ("player", "enemy"); and single ones by name, as the trim in the colour of a rank.
  void SetPalette(const std::string& name);
  void SetColour(const std::string& part, Colour colour);

  // Clips by name. An unknown one is ignored and answers false, so that figures may lack some.
  static constexpr float Fade = 0.15f;                          // seconds
  bool Play(std::string_view clip);                             // from its start, at once
  bool CrossFade(std::string_view clip, float seconds = Fade);  // goes on if this clip is playing already
  bool Queue(std::string_view clip);                            // after those that play or wait
  // Plays a clip from a random moment, so that neighbours do not move as one. In templates it stands after the model.
  void SetClip(const std::string& clip);
  void Stop();    // back to the pose it was built in
  void Rewind();  // to the start of the running clip
  bool HasClip(std::string_view clip) const;
  bool IsPlaying() const;  // a loop, or a clip before its end
  bool IsPlaying(std::string_view clip) const;
  const std::string& Clip() const;              // the latest one, also after its end; empty for none
  float Length(std::string_view clip) const;    // seconds; 0 when unknown
  float ClipTime() const { return mNow.time; }  // seconds
  void SetClipTime(float seconds);
  float Share() const;  // how much of the clip is over, 0 to 1
  float speed = 1;      // 0: stands still; -1: backwards, from the end when played anew
  // A mark of a clip was passed. It is also sent up from this object as a call by name.
  Event<const std::string&> marked;

  // Turns one named part on top of what the clips do, as a gun that aims. An unknown name turns none.
  void Aim(std::string_view part, Quat turn);
  float lift = 0;  // world units that it is in the air: its shadow lies so far below it

  // The place of a named part in the world, valid at once.
  Mat4 PlaceOf(std::string_view part) const;
  // Carries an object along with a part from now on, until it or the model is gone.
  void Attach(Object& object, const std::string& part);
  void Detach(Object& object);
  // A point on the surface of a random part, in the world, for particles that burst from a figure.
  Vec3 RandomPoint() const;

  float Height() const;  // world units

  // The material's "_Color" multiplies the colours of all parts. The grey `Neutral` leaves them as they are.
  static constexpr float Neutral = 0.584f;
  Material material;

  void Update() override;
  void LateUpdate() override;
  void Draw(SceneView& view) override;

 private:
  struct Playing {
    const std::pair<const std::string, ModelData::Clip>* clip = nullptr;
    float time = 0;
    bool fresh = true;  // marks at its very start are still to come
  };
  struct Carried {
    Ref<Object> object;
    int bone;
  };
  bool Start(std::string_view clip, float fade);
  void Advance(float seconds);
  void RaiseMarks(float from, float upTo);
  const std::vector<Mat4>& Places() const;  // of all bones, in the object's space
  Vec3 Middle() const;
  void MixColours();
  void AddTo(FigureBatch& figures, float pixelHeight, const InterfacePlace& place) const;

  std::shared_ptr<const ModelData> mData;
  std::string mPalette = "player";
  std::map<std::string, Colour> mOwnColours;
  std::vector<Colour> mColours;  // of each piece
  Playing mNow, mBefore;
  float mFade = 1, mFadeSeconds = 0;  // how much of mNow is seen
  int mAimedBone = -1;
  Quat mAim{1, 0, 0, 0};
  std::vector<std::string> mQueue;
  std::vector<Carried> mCarried;
  mutable std::vector<Mat4> mPlaces;
  mutable bool mPoseStale = true;
};

}  // namespace engine
