/*
 * Answers whether an id belongs to a kind of asset, by looking it up in a fixed table.
 */
#include "persistence/local/IDTable.h"

#include <map>
#include <set>

namespace ombrik {

bool IDTable::Contains(AssetKind kind, std::string_view id) {
    // Built at the first call and then kept. The views stay valid because they refer to string
    // literals.
    static const std::map<AssetKind, std::set<std::string_view>> ids{
        {AssetKind::Gear, {"68ecb9ed9bf07394596c3d4886df65cd"}},
        {AssetKind::Currency,
         {"a38f35ed8ca675d49910db202b5895a1", "5faeed92cf85e4c4198773250fb2c2c7",
          "1eef429f9d7cbf94c8b924e9b4ee1979", "0d0eaaf2b017eb84e97235c54a14e461",
          "d1618013649d896478c97a677221d3b7", "dc760be213a61d54db324da1d95eab5a"}},
        {AssetKind::Skill, {"764a3abfef9dcbf4daa201e4bc877b3c"}},
        {AssetKind::UnlockableUpgradable, {"53bd3e30ed399c3408d58dacb578d1ee"}},
        {AssetKind::LockedTabButton,
         {"BlessingsUnlockDisplay", "BossesUnlock", "MissionsUnlockDisplay", "BossUnlock", "IAPShopDisplay",
          "SkillsUnlocked", "CustomGearsUnlock", "GearTrickle", "QuestsUnlock"}},
        {AssetKind::SkillButton, {"0921a7fc-dc5b-4f1d-9b2a-18bb68d19276"}},
        {AssetKind::Chapter, {"0cc70464695dd4546a2aa7ff8ccdc1fa"}},
    };
    // Raises for a kind without a set above, so a new AssetKind needs an entry there, even an
    // empty one.
    return ids.at(kind).contains(id);
}

}  // namespace ombrik
