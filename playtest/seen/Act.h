#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/core/Log.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class TroopController;

// What happens to somebody on the field, as far as players see it.
class Fate {
public:
    // `ahead` is where its player's side looks: 1 for the right.
    Fate(std::string name, const Ref<TroopController>& unit, bool isDummy, float ahead);

    void Watch();  // call it after each frame
    const std::string& Name() const { return _name; }
    std::string ToText() const;

private:
    // A value that skills change, as a part of what it was at first.
    class Trait {
    public:
        explicit Trait(double value) : _first(value) {}
        void Note(double value);
        // "slowed to 50 %", with one word for less and one for more; empty if it has never changed.
        std::string ToText(const char* less, const char* more) const;
        double First() const { return _first; }

    private:
        double _first, _least = 1, _most = 1;
    };
    double Pace() const, Strength() const, Softness() const;

    std::string _name;
    Ref<TroopController> _unit;
    bool _isDummy;
    float _ahead;
    double _health = 0;  // at its best
    std::string _bar;    // the colour of what shows it
    std::set<std::string> _gestures;
    int _blows = 0, _cures = 0;
    double _damage = 0, _healing = 0;
    double _stunned = 0, _frozen = 0, _looksBack = 0;  // seconds
    Trait _pace, _strength, _softness;
    Vec3 _from, _to;
    bool _wasAlly, _hasTurned = false;
    ScopedConnection _changes;
};

// A short scene on the battlefield, always with the same chances. It tells what happens to whom, who joins, what is heard
// and what appears on the field.
class Act {
public:
    static void OpenBattlefield();  // call it once before
    // What has stayed on the field after any of them, though the fight was over.
    static std::string Leftovers();

    // If it is mirrored, allies are enemies and come from the other side; it is told as if they didn't.
    explicit Act(bool isMirrored = false);
    ~Act();

    // Without a name nothing is told of the unit.
    Ref<TroopController> Enter(const std::string& name, const std::string& kind, bool isAlly, Vec2 place,
                               double power = 100);
    // Somebody who only stands there, with much health and a part of it lost.
    Ref<TroopController> EnterDummy(const std::string& name, bool isAlly, Vec2 place, double lost = 0,
                                    const std::string& kind = "Caveman");
    void Play(double seconds);
    // Who or what, and what is to be told of him; empty for nothing. Of sounds and sights the names may do.
    std::vector<std::pair<std::string, std::string>> Facts(bool countsSights = true) const;
    std::string ToText() const;

private:
    struct Sight {
        int From = 0, Lasts = 0;  // frames, with those of each of its kind
    };
    void NoteSights();

    const bool _isMirrored;
    LogCapture _log;
    std::deque<Fate> _fates;
    std::map<std::string, int> _called, _heard;
    std::map<std::string, Sight> _seen;
    int _frames = 0;
    std::vector<ScopedConnection> _arrivals;
};

}  // namespace ombrik
