#include "engine/audio/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/device/app.h"
#include "engine/scene/engine.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(AudioSource, Component, (SetClip, volume, mute, loop), (Play, Stop, Pause, Resume))

namespace {

// The rate of our clips: others are converted when they load, which takes 126 ms instead of 2 for a piece of music.
constexpr int Rate = 22050, Ears = 2, Channels = 64;
// The card adds its channels and cuts off what is too loud. At full volume a small battle already reached -0.1 dB.
constexpr int MasterVolume = MIX_MAX_VOLUME * 6 / 10;
bool open = false;

// What the channels of the card play. A sound may ring on after its source has forgotten it, and its channel may have
// gone on to another one: the ticket tells.
struct Sounding {
  std::shared_ptr<Clip> clip;
  int64_t ticket = 0;
} card[Channels];

// The channel that still plays the sound with this ticket, or -1 when it has ended.
int ChannelOf(int64_t ticket) {
  const int channel = int(ticket % Channels);
  return ticket && card[channel].ticket == ticket && Mix_Playing(channel) ? channel : -1;
}

// Called in every frame, because a piece of music that has faded out holds 3 to 10 MB.
void ReleaseSilentClips() {
  for (int channel = 0; channel < Channels; ++channel)
    if (card[channel].clip && !Mix_Playing(channel)) card[channel] = {};
}

// Returns the sound's ticket, or 0 when all channels are busy or no card is open: then it goes unheard.
int64_t PlayOnCard(std::shared_ptr<Clip> clip, Mix_Chunk* chunk, bool loops) {
  static int64_t plays = 0;
  if (!open) return 0;
  const int channel = Mix_PlayChannel(-1, chunk, loops ? -1 : 0);
  if (channel < 0) return 0;
  card[channel] = {std::move(clip), ++plays * Channels + channel};
  return card[channel].ticket;
}

void Silence(int64_t ticket) {
  const int channel = ChannelOf(ticket);
  if (channel < 0) return;
  if (Mix_Paused(channel))
    Mix_HaltChannel(channel);
  else
    Mix_FadeOutChannel(channel, 15);  // a cut would click
}

constexpr const char* Silent = "dummy";

// Null stands for the driver that the environment names, else for the first one that works. A driver that is named here
// opens whatever the environment says.
bool OpenDevice(const char* driver, int samples = 512) {
  if (driver)
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver, SDL_HINT_OVERRIDE);
  else
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
  open = Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, Ears, samples, nullptr, 0) == 0;
  if (!open) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }
  Mix_AllocateChannels(Channels);
  Mix_MasterVolume(MasterVolume);
  return true;
}

// The driver whose sound was lost, as when the system's sound server starts anew. It is tried again until it works, and
// everything plays unheard meanwhile. No other driver is: that could take the card away from the server.
std::string lostDriver;
double nextTry = 0;  // real time

// Closing a device takes as long as two of its buffers play, and the next try closes this one between two frames.
void PlayUnheardMeanwhile() { OpenDevice(Silent, 64); }

void LoseSound() {
  if (!open || !lostDriver.empty()) return;
  lostDriver = SDL_GetCurrentAudioDriver();
  nextTry = Time::realNow;
}

void RegainSound() {
  constexpr double BetweenTries = 2;  // seconds
  if (lostDriver.empty() || Time::realNow < nextTry) return;
  nextTry = Time::realNow + BetweenTries;
  Audio::Close();
  if (OpenDevice(lostDriver.c_str()))
    lostDriver.clear();
  else
    PlayUnheardMeanwhile();
}

}  // namespace

void Audio::Open(bool silent) {
  Close();
  lostDriver.clear();
  if (!OpenDevice(silent ? Silent : nullptr) && !silent) {
    Log::Info("No sound: {}", SDL_GetError());
    PlayUnheardMeanwhile();
    lostDriver = "pulseaudio";  // the sound server may start after the game
  }
  if (!open) return Log::Error("Sounds cannot play: {}", SDL_GetError());
  static const bool follows = [] {
    Engine::input.Add(&ReleaseSilentClips);
    Engine::input.Add(&RegainSound);
    App::soundLost.Add(&LoseSound);
    App::paused.Add([] { Mix_MasterVolume(0); });
    App::resumed.Add([] { Mix_MasterVolume(MasterVolume); });
    return true;
  }();
  (void)follows;
}

void Audio::Close() {
  if (!std::exchange(open, false)) return;
  Mix_HaltChannel(-1);
  for (Sounding& sounding : card) sounding = {};
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::shared_ptr<Clip> Clip::Load(std::string_view path) {
  static std::map<std::string, std::weak_ptr<Clip>, std::less<>> loaded;
  if (const auto known = loaded.find(path); known != loaded.end())
    if (std::shared_ptr<Clip> clip = known->second.lock()) return clip;
  const auto file = Resources::Find(path, Resources::Kind::Sound);
  if (!file) return nullptr;
  if (!open) Audio::Open(true);
  Mix_Chunk* chunk = Mix_LoadWAV(file->c_str());
  if (!chunk) {
    Log::Error("{} cannot be played: {}", file->string(), Mix_GetError());
    return nullptr;
  }
  auto clip = std::make_shared<Clip>();
  clip->mChunk = chunk;
  clip->mLength = float(chunk->alen) / float(Rate * Ears * sizeof(int16_t));
  loaded[std::string(path)] = clip;
  return clip;
}

Clip::~Clip() { Mix_FreeChunk(mChunk); }

AudioSource::Voice AudioSource::Start(std::shared_ptr<Clip> started, float share, bool loops) const {
  const int64_t ticket = PlayOnCard(started, started->mChunk, loops);
  const Voice voice{started, share, loops, Time::now + started->Length(), ticket};
  SetVolume(voice);
  return voice;
}

void AudioSource::SetVolume(const Voice& voice) const {
  const float loud = mute ? 0 : std::clamp(volume * voice.share, 0.f, 1.f);
  if (const int channel = ChannelOf(voice.ticket); channel >= 0) Mix_Volume(channel, int(loud * MIX_MAX_VOLUME + 0.5f));
}

template <class F>
void AudioSource::ForEachVoice(F f) {
  if (mMain.clip) f(mMain);
  for (Voice& voice : mOnce) f(voice);
}

void AudioSource::Play() {
  Resume();
  Silence(mMain.ticket);
  mMain = clip ? Start(clip, 1, loop) : Voice();
}

void AudioSource::PlayOnce(std::shared_ptr<Clip> once, float share) {
  if (once) mOnce.push_back(Start(std::move(once), share, false));
}

void AudioSource::Stop() {
  ForEachVoice([](const Voice& voice) { Silence(voice.ticket); });
  mMain = {};
  mOnce.clear();
  mPaused = false;
}

void AudioSource::Pause() {
  if (std::exchange(mPaused, true)) return;
  mPausedAt = Time::now;
  ForEachVoice([](const Voice& voice) {
    if (const int channel = ChannelOf(voice.ticket); channel >= 0) Mix_Pause(channel);
  });
}

void AudioSource::Resume() {
  if (!std::exchange(mPaused, false)) return;
  ForEachVoice([this](Voice& voice) {
    voice.end += Time::now - mPausedAt;
    if (const int channel = ChannelOf(voice.ticket); channel >= 0) Mix_Resume(channel);
  });
}

bool AudioSource::Playing() const { return mMain.clip && !mPaused && (loop || Time::now < mMain.end); }

void AudioSource::LateUpdate() {
  ForEachVoice([this](const Voice& voice) { SetVolume(voice); });
  if (mPaused) return;
  std::erase_if(mOnce, [](const Voice& voice) { return Time::now >= voice.end; });
  // The card forgets all sounds when it is opened anew.
  if (loop && mMain.loops && ChannelOf(mMain.ticket) < 0) mMain = Start(mMain.clip, 1, true);
  if (!mMain.clip || Time::now < mMain.end) return;
  if (loop && mMain.loops) {
    mMain.end = std::max(mMain.end + mMain.clip->Length(), Time::now);
  } else if (loop) {  // switched on while it played
    mMain = Start(mMain.clip, 1, true);
  } else {
    if (mMain.loops) Silence(mMain.ticket);
    mMain = {};
  }
}

}  // namespace engine
