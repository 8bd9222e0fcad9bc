/*
 * Lists the country and region codes that flags are stored under. The names themselves are data:
 * CountryFlagsSO finds a flag by comparing the lower-case name, so renaming a value changes which
 * codes match.
 */
#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// Regions such as US_HI match only their full name, not the code US. NONE means no country: passed
// as a value it gives no flag, while an empty text looks up the entry with this name.
DESCRIBED_ENUM(CountryCode, NONE, AF, AX, AL, DZ, AS, AD, AO, AI, AG, AR, AM, AW, AU, AT, AZ, PT_AZ, BS, BH,
               BD, BB, BY, BE, BZ, BJ, BM, BT, BO, BQ, BA, BW, BR, IO, VG, BN, BG, BF, BI, KH, CM, CA, CV, KY,
               CF, TD, CL, CN, CX, CC, CO, KM, CK, CR, HR, CU, CW, CY, CZ, CD, DK, DJ, DM, DO, TL, EC, EG, SV,
               EN, GQ, ER, EE, ET, EU, FK, FO, FJ, FI, FR, PF, GA, GM, GE, DE, GH, GI, GR, GL, GD, GU, GT, GG,
               GN, GW, HT, US_HI, HN, HK, HU, IS, IN, ID, IR, IQ, IE, IT, CI, JM, JP, JE, JO, KZ, KE, KI, XK,
               KW, KG, LA, LV, LB, LS, LR, LY, LI, LT, LU, MO, MG, PT_30, MY, MW, MV, ML, MT, MH, MQ, MR, MU,
               MX, FM, MD, MC, MN, ME, MS, MA, MZ, MM, NA, NR, NP, NL, NZ, NI, NG, NU, NF, KP, MP, NO, OM, PK,
               PW, PS, PA, PG, PY, PE, PH, PN, PL, PT, PR, QA, MK, CG, RO, RU, RW, BQ_SA, EH, KN, WS, SM, ST,
               SA, GB_SCT, SN, RS, SC, SL, SG, SX, SK, SI, SB, SO, ZA, KR, SS, ES, LK, BL, LC, VC, SD, SR, SZ,
               SE, CH, SY, TW, TJ, TZ, TH, TIBET, TG, TK, TO, TT, TN, TR, TM, TC, TV, UG, UA, AE, GB, UN, US,
               UY, UZ, VU, VA, VE, VN, VI, YE, ZM, ZW)

}  // namespace ombrik
