#pragma once

#include <functional>

#include "platform/core/Object.h"

namespace ombrik {

// A piece of progress that survives everything: a record of plain members, of which there is one for each class.
// What its constructor sets is what a new player has. To add a value, add a member, list it in the DESCRIBE line,
// and call Save after each change:
//
//     const auto params = GetData<GameParams>();
//     ++params->Loses;
//     params->Save();
//
// The stored names are those of the DESCRIBE line: never change them. What equals the default of its type (0, false,
// no text) isn't stored, and reads back as what the constructor sets.
class ServerBaseData : public Object {
    DESCRIBED_CLASS(ServerBaseData, Object)

public:
    // Queues the record, which is cheap: call it after every change. All that is saved in one frame reaches
    // the disk together or not at all.
    virtual void Save();
    virtual void OnLoaded();
    virtual void InitFromDefaults() {}
    // Whether a change of the record tells that the player has played. False for what also changes when he only opens a
    // page: what he has seen, what is offered, and until when. Whatever he gains or pays there changes his wallet, too.
    virtual bool CountsAsPlaying() const { return true; }
    virtual int CompareTo(const ServerBaseData& other) const { return 0; }
    virtual int GetArbitratingWeight() const { return 0; }  // for the choice between two accounts

    void Init();                     // sets the values of a player who doesn't have this record
    const std::string& Key() const;  // the short name of its class

    std::function<void(ServerBaseData&)> OnSave;  // set while the record is in use

private:
    bool _hasBeenInitializedFromDefault = false;
};

}  // namespace ombrik
