#!/usr/bin/env python3
"""Prints the outline of a gear as the `d` of an SVG path. Gears of the same tooth size have the same TIP - ROOT and a TIP
that grows with the number of teeth."""
import argparse
import math

# Half the width of a tooth, as a part of the way from tooth to tooth.
WIDTH_AT_ROOT = 0.32
WIDTH_AT_TIP = 0.2


def gear_path(teeth, tip, root, x=0, y=0):
    def point(radius, turn):
        angle = 2 * math.pi * turn / teeth - math.pi / 2
        return f"{x + radius * math.cos(angle):.1f} {y + radius * math.sin(angle):.1f}"

    parts = [f"M{point(root, -WIDTH_AT_ROOT)}"]
    for tooth in range(teeth):
        parts.append(f"L{point(tip, tooth - WIDTH_AT_TIP)}")
        parts.append(f"A{tip:g} {tip:g} 0 0 1 {point(tip, tooth + WIDTH_AT_TIP)}")
        parts.append(f"L{point(root, tooth + WIDTH_AT_ROOT)}")
        if tooth < teeth - 1:
            parts.append(f"A{root:g} {root:g} 0 0 1 {point(root, tooth + 1 - WIDTH_AT_ROOT)}")
    return " ".join(parts) + "Z"


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("teeth", type=int, help="their number")
    parser.add_argument("tip", type=float, help="the radius at their ends")
    parser.add_argument("root", type=float, help="the radius between them")
    parser.add_argument("x", type=float, nargs="?", default=0, help="the centre (0 0)")
    parser.add_argument("y", type=float, nargs="?", default=0)
    print(gear_path(**vars(parser.parse_args())))
