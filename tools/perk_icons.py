#!/usr/bin/env python3
"""Sets the emblem of each family of run perks on a disc in the colours of each faction, gold for everybody.

icons/perks/AttackSavage is made of icons/Sword. A new family gets its emblem below."""
import argparse
import re
from pathlib import Path

from gear_icons import WHEELS

ICONS = Path(__file__).resolve().parent.parent / "assets/art/icons"
EMBLEMS = {
    "Attack": "Sword", "Cooldown": "Clock", "Selfheal": "AbilityLifesteal", "Dodge": "AbilityQuickReflexes",
    "Defense": "Shield", "Stun": "AbilityHeavyImpact",
}
FACTIONS = {"All": None, "Savage": "Savage", "EvilCorp": "EvilCorp", "Undead": "Undead", "Origins": "Origins"}

ICON = """<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128" viewBox="0 0 128 128">
{defs}  <g id="disc">
    <circle cx="64" cy="64" r="59" fill="{shade}" stroke="#2b1a3f" stroke-width="8"/>
    <circle cx="64" cy="61" r="51" fill="{base}"/>
    <path d="M22 52 A44 44 0 0 1 46 24" fill="none" stroke="{light}" stroke-width="7" stroke-linecap="round"/>
  </g>
  <g id="emblem" transform="translate(26 26) scale(0.6)">
{emblem}  </g>
</svg>
"""


def main():
    (ICONS / "perks").mkdir(exist_ok=True)
    for family, picture in EMBLEMS.items():
        svg = (ICONS / f"{picture}.svg").read_text()
        defs = re.search(r"  <defs>.*?</defs>\n", svg, re.DOTALL)
        body = re.sub(r"^<svg.*?>\n|</svg>\n?$", "", svg.replace(defs.group() if defs else "\0", ""))
        for name, faction in FACTIONS.items():
            shade, base, light = WHEELS[faction][:3]
            (ICONS / f"perks/{family}{name}.svg").write_text(ICON.format(
                defs=defs.group() if defs else "", shade=shade, base=base, light=light,
                emblem=re.sub("^", "  ", body, flags=re.MULTILINE).rstrip(" ")))


if __name__ == "__main__":
    argparse.ArgumentParser(description=__doc__).parse_args()
    main()
