#include "platform/sound/AudioOutput.h"

#include <SDL.h>
#include <dlfcn.h>
#include <fmt/format.h>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

double time = 0;
SDL_AudioDeviceID device = 0;
bool isDeviceMissing = false, isDeviceLost = false;
double lastSearch = 0;                                // for a lost one
std::function<void(const AudioClip&)> onClipStarted;  // once a tool has taken over

void OnSamplesWanted(void* mix, Uint8* bytes, int size) {
    static_cast<SoundMix*>(mix)->Take(reinterpret_cast<float*>(bytes),
                                      size / static_cast<int>(sizeof(float)));
}

// Without a sound card ALSA would write a dozen lines of its own.
void SayNothing(const char*, int, const char*, int, const char*, ...) {}
void HushAlsa() {
    using SetHandler = int (*)(decltype(&SayNothing));
    const auto setHandler = reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (setHandler) setHandler(&SayNothing);
}

// Returns false if nothing can be heard.
bool OpenDevice() {
    if (device != 0 || onClipStarted) return true;
    if (isDeviceMissing || Display::IsHeadless()) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = AudioClip::SampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 1;
    wanted.samples = 1024;
    wanted.callback = &OnSamplesWanted;
    wanted.userdata = &AudioOutput::Mix();
    HushAlsa();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    isDeviceMissing = device == 0;
    if (isDeviceMissing && !isDeviceLost)
        Log::Information(fmt::format("The game is silent: {}", SDL_GetError()));
    SDL_PauseAudioDevice(device, AudioMixer::IsPaused());
    return !isDeviceMissing;
}

void CloseDevice() {
    if (device == 0) return;
    SDL_CloseAudioDevice(std::exchange(device, 0));
    AudioOutput::Mix().StopAll();
}

void BeginFrame() {
    if (!AudioMixer::IsPaused()) time += Clock::UnscaledDeltaTime();
    // If the sound card is gone, what is playing goes on with another one, or as soon as there is one.
    constexpr double pause = 3;  // seconds
    const bool isGone = device != 0 && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED;
    if (!isGone && !(isDeviceLost && Clock::UnscaledTime() - lastSearch >= pause)) return;
    if (isGone) SDL_CloseAudioDevice(std::exchange(device, 0));
    lastSearch = Clock::UnscaledTime();
    isDeviceLost = true;
    isDeviceMissing = false;
    if (!OpenDevice()) return;
    isDeviceLost = false;
    AudioMixer::OutputChanged().Raise();
}

const FrameHook frameHook(FramePhase::Input, 0, &BeginFrame);

}  // namespace

double AudioOutput::Time() { return time; }

int AudioOutput::Start(AudioClip& clip, SoundMix::Sound sound) {
    if (!OpenDevice()) return 0;
    sound.Samples = clip.GetSamples();
    sound.IsFanfare = clip.IsFanfare();
    if (onClipStarted) onClipStarted(clip);
    return Mix().Start(std::move(sound));
}

SoundMix& AudioOutput::Mix() {
    // Never freed: the sound card's thread may ask for samples until the very end of the program.
    static SoundMix& mix = *new SoundMix;
    return mix;
}

void AudioOutput::TakeOver(std::function<void(const AudioClip&)> onStarted) {
    CloseDevice();
    onClipStarted = std::move(onStarted);
}

void AudioOutput::SetPaused(bool isPaused) {
    if (device != 0) SDL_PauseAudioDevice(device, isPaused);
}

}  // namespace ombrik
