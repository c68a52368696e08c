// The lines of a story dialogue, as its sheet in resources/Dialog/ has them.
#pragma once
#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "data/localisation.h"
#include "engine/base/maths.h"

namespace tutorial {

BOOST_DEFINE_ENUM_CLASS(EDialogTween, None, Happy, Scare, Angry, Sway, Sad, EaseIn, EaseOut, AlphaFadeIn, AlphaFadeOut,
                        Dimming, Lighting)
BOOST_DEFINE_ENUM_CLASS(EDialogCameraTween, None, Shake)
BOOST_DEFINE_ENUM_CLASS(EDialogScreenTween, None, Flash)

inline constexpr int DialogSlots = 4;
inline constexpr engine::Colour DialogGrey{0.5f, 0.5f, 0.5f, 1};

struct DialogData {
  int Actor = 0;  // a row of DialogActor
  std::string Text;
  std::string Background;  // a picture in DialogueBG/; empty keeps the one that is shown
  int Position = 0;        // the speaker's slot from the left; below 0 everybody leaves
  std::string Emotion;     // the end of the face sprite's name; empty: none
  EDialogTween PlayTween = EDialogTween::None;
  engine::Colour BackgroundColor;
  int Speech = 0;  // a row of Speech; 0: the sound of typing instead
  EDialogCameraTween CameraTween = EDialogCameraTween::None;
  EDialogScreenTween ScreenTween = EDialogScreenTween::None;

  // Both throw for a sheet that cannot be played to its end: a missing column, an unknown colour, speaker or slot.
  static std::vector<DialogData> Parse(std::string_view sheet, data::Language::Type language);
  static std::vector<DialogData> Read(const std::string& fileName);  // in the player's language
};

}  // namespace tutorial
