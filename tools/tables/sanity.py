#!/usr/bin/env python3
"""Writes res/ini/base_sanity_case.ini: each story barrier with each career, at the level that opens it and with what a
hero has by level and skills alone (tests/gameserver/HeroGrowth.h)."""
import pathlib, re
INI = pathlib.Path(__file__).parents[2] / 'res/ini'
START = dict(hp=1200, force=100, total_attack=100, total_defence=40, hit=100, dodge=50, crit=100, tenacity=50, accuracy=100,
    block=50)
GROWS = dict(hp=190, force=2, total_attack=24, total_defence=12, hit=12, dodge=6, crit=12, tenacity=10, accuracy=12, block=6)


def rows(name):
    sections = re.split(r'^\[(\w+)\]$', (INI / name).read_text(), flags=re.M)[1:]
    return {int(id): dict(re.findall(r'^(\w+)=(.*)$', text, re.M)) for id, text in zip(sections[::2], sections[1::2])}


def skills(career, level):
    """The best that he may have learnt, by slot."""
    best = {}
    for row in rows('skillLevel.ini').values():
        slot = int(row['skillId']) - 30000 - 100 * career
        if 1 <= slot <= 4 and int(row.get('learnLevel', 1)) <= level:
            best[slot] = max(best.get(slot, 0), int(row['level']))
    return {'skill_%d' % slot: '%d %d' % (30000 + 100 * career + slot, step) for slot, step in sorted(best.items())}


cases = [(barrier, career, int(row['enable_lv'])) for barrier, row in rows('base_barrier.ini').items()
    if 41000201 <= barrier <= 41000209 for career in (1, 2, 3)]
text = '; Written by tools/tables/sanity.py\n'
for n, (barrier, career, level) in enumerate(cases, 1):
    values = dict(barrier_id=barrier, career=career, lv=level, **{k: v + GROWS[k] * (level - 1) for k, v in START.items()},
        **skills(career, level))
    text += '\n[%d]\n' % n + ''.join('%s=%s\n' % pair for pair in values.items())
(INI / 'base_sanity_case.ini').write_text(text)
