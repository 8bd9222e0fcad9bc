#!/usr/bin/env python3
"""Sets each gear's emblem on a wheel in the colours of its faction.

Reads the gears of assets/items. The icon gears/SpawnerViking is made of gears/emblems/Viking.svg, and
gears/SpawnerDummySavage of Dummy.svg. A new gear needs its row, one drawing, and this script.
"""
import argparse
import json
import re
import sys
from pathlib import Path

from gear_path import gear_path

ASSETS = Path(__file__).resolve().parent.parent / "assets"
GEARS = ASSETS / "art/gears"
EMBLEM_SCALE = 1.2

# Of the teeth, the ring, its highlight, and the hub with its upper edge.
WHEELS = {
    "EvilCorp": ("#1b8b83", "#2cc7b0", "#a5f2e5", "#2b6f96", "#1d4f75"),
    "Infernal": ("#bd2f52", "#f9605a", "#ffa58f", "#8c2a5e", "#681c4b"),
    "Origins": ("#a94a35", "#e57d4d", "#ffb98f", "#5d6aa0", "#434d80"),
    "Savage": ("#3d9a3a", "#6fce3f", "#b5ee72", "#37896a", "#276350"),
    "Undead": ("#7135b5", "#b061ee", "#dfabff", "#6a3db8", "#4b2888"),
    None: ("#cd7d26", "#f7bd3f", "#ffe391", "#6c5a9c", "#4b3d78"),
}

ICON = """<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 256 256">
{defs}  <g id="ring" stroke-linejoin="round">
    <path d="{outline}" fill="{teeth}" stroke="#2b1a3f" stroke-width="9"/>
    <circle cx="128" cy="128" r="91" fill="{ring}"/>
    <circle cx="128" cy="128" r="84" fill="none" stroke="{highlight}" stroke-width="5"/>
  </g>
  <g id="hub">
    <circle cx="128" cy="128" r="79" fill="{edge}" stroke="#2b1a3f" stroke-width="8"/>
    <circle cx="128" cy="132" r="71" fill="{hub}"/>
  </g>
  <g id="emblem" transform="translate({corner:.1f} {corner:.1f}) scale({scale})">
{emblem}
  </g>
</svg>
"""


def wheels():
    """The name of each icon, without "Spawner", and its faction."""
    found = {}
    for file in sorted((ASSETS / "items").glob("*.json")):
        table = json.loads(re.sub(r"^\s*//.*$", "", file.read_text(), flags=re.MULTILINE))
        for row in table.get("assets", {}).values():
            icon = row.get("icon", "")
            if icon.startswith("gears/Spawner"):
                faction = row.get("faction")
                found[icon.removeprefix("gears/Spawner")] = faction and faction.rsplit("/", 1)[1]
    return found


def emblem_of(name):
    drawings = [file for file in (GEARS / "emblems").glob("*.svg") if name.startswith(file.stem)]
    if not drawings:
        sys.exit(f"There is no emblem for {name}: draw {GEARS}/emblems/{name}.svg")
    return max(drawings, key=lambda file: len(file.stem)).read_text()


def icon(emblem, faction):
    defs = re.search(r"  <defs>.*?</defs>\n", emblem, re.DOTALL)
    shapes = re.sub(r"\s*<defs>.*?</defs>", "", emblem, flags=re.DOTALL)
    shapes = re.search(r"<svg[^>]*>\n?(.*?)\n?</svg>", shapes, re.DOTALL)[1]
    teeth, ring, highlight, hub, edge = WHEELS[faction]
    return ICON.format(defs=defs[0] if defs else "", outline=gear_path(10, 120, 94, 128, 128), teeth=teeth, ring=ring,
                       highlight=highlight, hub=hub, edge=edge, corner=128 - 64 * EMBLEM_SCALE, scale=EMBLEM_SCALE,
                       emblem=re.sub("^", "  ", shapes, flags=re.MULTILINE))


if __name__ == "__main__":
    all_wheels = wheels()
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("names", metavar="NAME", nargs="*", help="only the icons of these gears, such as Viking")
    names = parser.parse_args().names or all_wheels
    if unknown := [name for name in names if name not in all_wheels]:
        sys.exit(f"No gear of assets/items has the icon gears/Spawner{unknown[0]}.")
    for name in names:
        (GEARS / f"Spawner{name}.svg").write_text(icon(emblem_of(name), all_wheels[name]))
