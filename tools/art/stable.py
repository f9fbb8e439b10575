#!/usr/bin/python3
"""Writes the icons of the mounts, as goods."""
from regalia import *

ICONS = [(str(88010001 + i), 80, 80, Q.icon(face)) for i, (_, face) in enumerate(MOUNTS.values())]

if __name__ == '__main__':
    write('res/images/goodsIcon/goodIcons_2', ICONS)
