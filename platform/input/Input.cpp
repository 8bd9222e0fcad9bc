/*
 * Turns a queue of reports into one picture of the input for each frame. Devices, tests and
 * scripts only append reports; BeginFrame first clears what lasts a single frame, then applies
 * reports from the front until one has to wait. The queue keeps its order, so a report that waits
 * also holds back those of other touches and keys behind it. The queries read the shared state and
 * leave it as it is.
 */
#include "platform/input/Input.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <sstream>

#include "platform/core/Clock.h"
#include "platform/core/Error.h"
#include "platform/data/Suggestion.h"
#include "platform/scene/Engine.h"
#include "platform/scene/ScreenFrame.h"

namespace ombrik {

namespace {

struct Report {
    enum class Kind { Press, Move, Release, Cancel, PressKey, ReleaseKey, Type, Wheel, Wait, Note };
    Kind What;
    // Wait counts it down and Note counts it up, so a report at the front of the queue can change
    // from frame to frame.
    int Number = 0;  // touch or frames
    Vec2 Position = {};
    KeyCode Key = KeyCode::None;
    std::string Text = {};
    float Steps = 0;
};

// Reads what a line of an input script consists of, one after the other.
class ScriptLine {
public:
    ScriptLine(int number, const std::string& text) : _number(number), _words(text) {
        // Numbers in a script have a decimal point, whatever the global locale says.
        _words.imbue(std::locale::classic());
    }

    std::string Word() {
        std::string word;
        _words >> word;
        return word;
    }
    std::string Rest() {
        std::string rest;
        std::getline(_words >> std::ws, rest);
        return rest;
    }
    float Number() {
        float value = 0;
        if (!(_words >> value)) Refuse("a number is missing");
        return value;
    }
    Vec2 Point() {
        const float x = Number();
        return {x, Number()};
    }
    int Frames() {
        constexpr float most = 1'000'000;
        const float frames = Number();
        // Put this way round, the test also refuses NaN, and the upper limit keeps the cast below
        // within an int. Parts are cut off: 2.9 gives 2 frames.
        if (!(frames >= 0 && frames <= most)) Refuse("frames are a number from 0 to 1000000");
        return static_cast<int>(frames);
    }
    KeyCode Key() {
        const std::string name = Word();
        const auto key = EnumFromName<KeyCode>(name, true);
        if (!key)
            Refuse("there is no key \"" + name + "\"" + DidYouMean(name, EnumerationOf(KeyCode{}).Names()));
        return *key;
    }

    [[noreturn]] void Refuse(const std::string& why) const {
        // str() still gives the whole line, however many words have been read from it.
        throw FormatError("Line " + std::to_string(_number) + " of the input script, \"" + _words.str() +
                          "\": " + why);
    }

private:
    const int _number;
    std::istringstream _words;
};

struct State {
    std::deque<Report> Coming;
    Vec2 Pointer;
    double PressTime = 0;  // of the pointer
    std::int64_t Frame = 0, PressFrame = 0;
    std::vector<Touch> Touches;
    // Held lasts until the key's release, the other three for one frame. Struck also gets the
    // repeats of a held key, Pressed only its way down.
    std::set<KeyCode> Held, Pressed, Released, Struck;
    std::string Typed;
    std::vector<std::string> Notes;
    float Wheel = 0;
    bool IsMultiTouch = true;
};

State state;

// Null if there is no such touch. The pointer leads into the vector, so it is good only until a
// touch is added or erased.
Touch* FindTouch(int id) {
    const auto found =
        std::ranges::find_if(state.Touches, [&](const Touch& touch) { return touch.Id == id; });
    return found == state.Touches.end() ? nullptr : &*found;
}

bool IsOver(const Touch& touch) {
    return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled;
}

// False when it has to wait for the next frame, so that what happened before it is seen.
bool Apply(Report& report) {
    // Reports of keys, text and the wheel have the number 0 too and find the pointer's touch here;
    // only the touch cases may use it.
    Touch* touch = FindTouch(report.Number);
    switch (report.What) {
        case Report::Kind::Press:
            // While the touch is down the report is dropped. If it ended in this frame the report
            // waits, and begins a new touch once BeginFrame has erased the old one.
            if (touch) return !IsOver(*touch);  // a second press of the same touch means nothing
            // Other fingers aren't added then, so their later moves and releases find no touch and
            // are dropped as well.
            if (report.Number != 0 && !state.IsMultiTouch) return true;
            state.Touches.push_back({report.Number, report.Position, {0, 0}, TouchPhase::Began});
            if (report.Number == 0) {
                state.Pointer = report.Position;
                state.PressTime = Clock::UnscaledTime();
                state.PressFrame = state.Frame;
            }
            return true;
        case Report::Kind::Move:
            // A mouse moves on after the release; what it held is dropped where that was.
            if (touch && (touch->Phase == TouchPhase::Began || IsOver(*touch))) return false;
            if (touch && !(report.Position == touch->Position)) {
                // Several moves in one frame add up: from (10, 10) to (13, 10) and on to (18, 10)
                // gives a Delta of (8, 0).
                touch->Delta += report.Position - touch->Position;
                touch->Position = report.Position;
                touch->Phase = TouchPhase::Moved;
            }
            if (report.Number == 0) state.Pointer = report.Position;
            return true;
        case Report::Kind::Release:
        case Report::Kind::Cancel:
            if (!touch || IsOver(*touch)) return true;
            // A touch that began or moved in this frame has to be seen that way first. The next
            // BeginFrame makes it Stationary, and then the end gets through.
            if (touch->Phase != TouchPhase::Stationary) return false;
            touch->Phase = report.What == Report::Kind::Release ? TouchPhase::Ended : TouchPhase::Cancelled;
            return true;
        case Report::Kind::PressKey:
            if (state.Released.contains(report.Key)) return false;
            // The insertion tells whether the key was up before; a repeat leaves Pressed alone and
            // only reaches Struck.
            if (state.Held.insert(report.Key).second) state.Pressed.insert(report.Key);
            state.Struck.insert(report.Key);
            return true;
        case Report::Kind::ReleaseKey:
            if (state.Pressed.contains(report.Key)) return false;
            // A release of a key that isn't held is dropped without a trace.
            if (state.Held.erase(report.Key) > 0) state.Released.insert(report.Key);
            return true;
        case Report::Kind::Type:
            state.Typed += report.Text;
            return true;
        case Report::Kind::Wheel:
            state.Wheel += report.Steps;
            return true;
        case Report::Kind::Wait:
            // Compared before it is lowered: Wait(2) holds the queue at 2 and at 1 and lets it go
            // on at 0, two frames later.
            return report.Number-- <= 0;
        case Report::Kind::Note:
            // Whoever hears it sees the frame before anything else happens.
            if (report.Number++ > 0) return true;
            // False keeps the report at the front for this frame; in the next one its number is 1
            // and it is dropped without being said twice.
            state.Notes.push_back(report.Text);
            return false;
    }
    return true;
}

void Add(Report report) { state.Coming.push_back(std::move(report)); }

const FrameHook frameHook(FramePhase::Input, 0, Input::BeginFrame);
const ResetHook resetHook(Input::Reset);

}  // namespace

void Input::BeginFrame() {
    // A touch that has ended stays in the list for that one frame, or nobody could see its end.
    std::erase_if(state.Touches, IsOver);
    for (Touch& touch : state.Touches) {
        touch.Phase = TouchPhase::Stationary;
        touch.Delta = {0, 0};
    }
    state.Pressed.clear();
    state.Released.clear();
    state.Struck.clear();
    state.Typed.clear();
    state.Notes.clear();
    state.Wheel = 0;
    // This comes after the clearing, so such a frame shows no new presses or moves. Held keys and
    // touches stay, and the queue and the frame count stand still.
    if (ScreenFrame::IsCatchingUp()) return;  // the user has seen nothing new yet
    ++state.Frame;
    while (!state.Coming.empty() && Apply(state.Coming.front())) state.Coming.pop_front();
}

// Drops the reports that still wait, too, and turns multi-touch on again.
void Input::Reset() { state = State(); }

Vec2 Input::PointerPosition() { return state.Pointer; }
bool Input::IsPointerPressed() {
    const Touch* touch = FindTouch(0);
    return touch && touch->Phase == TouchPhase::Began;
}
bool Input::IsPointerHeld() {
    const Touch* touch = FindTouch(0);
    return touch && !IsOver(*touch);
}
bool Input::IsPointerReleased() {
    const Touch* touch = FindTouch(0);
    return touch && touch->Phase == TouchPhase::Ended;
}
bool Input::IsPointerTapped(double longest) {
    constexpr int quickest = 3;  // frames: a mouse often moves a little between press and release
    // Either measure is enough. At half a second per frame, a press in frame 10 and a release in
    // frame 12 take a second, but only 2 frames, and are a tap even if the longest is 0.3.
    return IsPointerReleased() &&
           (Clock::UnscaledTime() - state.PressTime <= longest || state.Frame - state.PressFrame <= quickest);
}
const std::vector<Touch>& Input::Touches() { return state.Touches; }
void Input::SetMultiTouch(bool isOn) { state.IsMultiTouch = isOn; }

bool Input::IsKeyPressed(KeyCode key) { return state.Pressed.contains(key); }
bool Input::IsKeyReleased(KeyCode key) { return state.Released.contains(key); }
bool Input::IsKeyTyped(KeyCode key) { return state.Struck.contains(key); }
bool Input::IsKeyHeld(KeyCode key) { return state.Held.contains(key); }
bool Input::IsAnyKeyHeld() { return !state.Held.empty(); }
const std::string& Input::TypedText() { return state.Typed; }
const std::vector<std::string>& Input::Notes() { return state.Notes; }
float Input::Wheel() { return state.Wheel; }

void Input::Press(Vec2 position, int touch) { Add({Report::Kind::Press, touch, position}); }
void Input::Move(Vec2 position, int touch) { Add({Report::Kind::Move, touch, position}); }
void Input::Release(int touch) { Add({Report::Kind::Release, touch}); }
void Input::Cancel(int touch) { Add({Report::Kind::Cancel, touch}); }
void Input::PressKey(KeyCode key) { Add({.What = Report::Kind::PressKey, .Key = key}); }
void Input::ReleaseKey(KeyCode key) { Add({.What = Report::Kind::ReleaseKey, .Key = key}); }
void Input::Type(std::string_view text) { Add({.What = Report::Kind::Type, .Text = std::string(text)}); }
void Input::TurnWheel(float steps) { Add({.What = Report::Kind::Wheel, .Steps = steps}); }
void Input::Wait(int frames) { Add({Report::Kind::Wait, frames}); }

void Input::Tap(Vec2 position) {
    Press(position);
    Release();
}

// With 2 frames from (0, 0) to (10, 0), the press is seen in the first frame, (5, 0) in the
// second, (10, 0) in the third and the release in the fourth, as it can't share a frame with a
// move. With 0 frames the loop doesn't run, and the touch ends where it began.
void Input::Drag(Vec2 from, Vec2 to, int frames) {
    Press(from);
    for (int i = 1; i <= frames; ++i) {
        Wait(1);
        Move(Lerp(from, to, float(i) / float(frames)));
    }
    Release();
}

// Only fills the queue; things happen in the frames that follow. When a line is refused, the
// reports of the lines before it are in the queue already.
void Input::RunScript(std::string_view script) {
    using Command = std::function<void(ScriptLine&)>;
    static const std::map<std::string, Command> commands{
        {"tap", [](ScriptLine& line) { Tap(line.Point()); }},
        {"press", [](ScriptLine& line) { Press(line.Point()); }},
        {"move",
         [](ScriptLine& line) {
             Move(line.Point());
             // Without it, moves on lines that follow each other would melt into a single one in
             // the same frame.
             Wait(1);
         }},
        {"release", [](ScriptLine&) { Release(); }},
        {"cancel", [](ScriptLine&) { Cancel(); }},
        {"drag",
         [](ScriptLine& line) {
             // The two are read from left to right, so the first pair of numbers is the start.
             const Vec2 from = line.Point(), to = line.Point();
             Drag(from, to, line.Frames());
         }},
        {"wait", [](ScriptLine& line) { Wait(line.Frames()); }},
        {"wheel", [](ScriptLine& line) { TurnWheel(line.Number()); }},
        {"type", [](ScriptLine& line) { Type(line.Rest()); }},
        {"key",
         [](ScriptLine& line) {
             const KeyCode key = line.Key();
             PressKey(key);
             ReleaseKey(key);
         }},
    };
    std::istringstream lines{std::string(script)};
    std::string text;
    for (int number = 1; std::getline(lines, text); ++number) {
        ScriptLine line(number, text);
        const std::string name = line.Word();
        if (name.empty() || name.starts_with('#')) continue;
        if (name.starts_with('@')) {
            // Cut from the line itself and not from its words, so the blanks within a note stay as
            // they are.
            Add({.What = Report::Kind::Note, .Text = text.substr(text.find('@') + 1)});
        } else if (const auto command = commands.find(name); command != commands.end()) {
            command->second(line);
        } else {
            std::vector<std::string> names;
            for (const auto& [known, _] : commands) names.push_back(known);
            line.Refuse("there is no \"" + name + "\"" + DidYouMean(name, names));
        }
    }
}

bool Input::IsWaiting() { return !state.Coming.empty(); }

}  // namespace ombrik
