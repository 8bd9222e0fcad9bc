/*
 * Lists the fields by which the records for analytics are written as JSON.
 */
#include "sdk_bridge/GrindleTypes.h"

#include "platform/data/Describe.h"

namespace ombrik {

// A new field reaches analytics only when it is listed here. eventContextProperties is left out on
// purpose: TrackRecord puts its members directly into the event.
DESCRIBE(GameStartedParameters, level, ordinal, loop, levelDefinitionID, progression, levelMoves,
         additionalMovesGranted, numberOfObjectives, gameMode, seed)
DESCRIBE(GameFinishedParameters, gameDuration, level, status, score, levelDefinitionID, gameEndReason,
         nbStars, movesUsed, movesLeft, objectivesLeft, softCurrencyUsed, hardCurrencyUsed, egpsUsed,
         egpsRvUsed, levelMoves, additionalMovesGranted, egpMoves, nbInGameBoostersUsed)
DESCRIBE(ItemTransactionInfo, itemName, itemType)
DESCRIBE(ItemTransactionParameters, item, nbUnits, transactionType, level, unitCost, currencyUsed, balance,
         iapLocalCurrency, placement, subPlacement, placementId, resourceType)

}  // namespace ombrik
