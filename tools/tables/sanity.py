#!/usr/bin/python3
"""Writes res/ini/base_sanity_case.ini: the hero's strength at the start of each story barrier, for each career. The
player has done every task and won every earlier barrier once. The hero has the attributes of the level reached
(tests/gameserver/HeroGrowth.h), the best equipment from these victories, and all skills available at this level."""
import pathlib, re
INI = pathlib.Path(__file__).parents[2] / 'res/ini'
START = dict(hp=1200, force=100, total_attack=100, total_defence=40, hit=100, dodge=50, crit=100, tenacity=50, accuracy=100,
    block=50, ap=0)
GROWS = dict(hp=190, force=2, total_attack=24, total_defence=12, hit=12, dodge=6, crit=12, tenacity=10, accuracy=12, block=6,
    ap=0)
WORN = dict(hp='hp', attack='total_attack', defence='total_defence', crit='crit', tenacity='tenacity', accuracy='accuracy',
    block='block', ap='ap')
OPENING = 80  # experience gained in the opening fight
EXPERIENCE, GOODS = 6, 3  # types of rewards
EQUIPMENT = 81  # type of goods


def rows(name):
    sections = re.split(r'^\[(\w+)\]$', (INI / name).read_text(), flags=re.M)[1:]
    return {int(id): dict(re.findall(r'^(\w+)=(.*)$', text, re.M)) for id, text in zip(sections[::2], sections[1::2])}


LEVELS, BARRIERS, TASKS, ITEMS = (rows(name) for name in
    ('base_exp.ini', 'base_barrier.ini', 'base_task.ini', 'base_goods.ini'))


def rewards(text, kind):
    return [(int(num), int(id or 0)) for type, num, id in re.findall(r'\{(\d+),(\d+)(?:,(\d+))?', text) if int(type) == kind]


def road():
    """Each barrier of the main tasks, the player's level on arrival, and the barriers won before."""
    total, won = OPENING, []
    for task in TASKS.values():
        if task.get('type', '0') != '0':
            continue
        wanted = re.match(r'\{finish_barrier,(\d+)', task.get('content', ''))
        if wanted:
            barrier = int(wanted[1])
            level, rest = 1, total
            while rest >= int(LEVELS[level]['exp']):
                rest -= int(LEVELS[level]['exp'])
                level += 1
            assert level >= int(BARRIERS[barrier]['enable_lv']), 'barrier %d requires a higher level than players have when they get there' % barrier
            yield barrier, level, list(won)
            won.append(barrier)
            total += sum(num for num, _ in rewards(BARRIERS[barrier]['reward'], EXPERIENCE))
        total += int(task['exp'])


def worn(career, level, won):
    """The best equipment for each part of the body, from the rewards of the barriers in `won`."""
    best = {}
    for barrier in won:
        for key in 'first_pass_reward', 'boss_reward':
            for _, id in rewards(BARRIERS[barrier].get(key, ''), GOODS):
                item = ITEMS.get(id) or ITEMS.get(id + 10000 * career)
                if item and int(item['type']) == EQUIPMENT and int(item['level']) <= level:
                    part = int(item['subtype']) // 10
                    best[part] = max(best.get(part, item), item, key=lambda it: int(it['color']))
    return best.values()


def skills(career, level):
    """The skills that a hero of this level can have, by slot, each with its highest level."""
    best = {}
    for row in rows('skillLevel.ini').values():
        slot = int(row['skillId']) - 30000 - 100 * career
        if 1 <= slot <= 4 and int(row.get('learnLevel', 1)) <= level:
            best[slot] = max(best.get(slot, 0), int(row['level']))
    # Empty slots are written as 0, because otherwise the simulator would keep the skill of the previous case.
    return {'skill_%d' % slot: '%d %d' % (30000 + 100 * career + slot, best[slot]) if slot in best else '0'
        for slot in range(1, 5)}


text, n = '; Written by tools/tables/sanity.py\n', 0
for barrier, level, won in road():
    for career in 1, 2, 3:
        n += 1
        values = {key: value + GROWS[key] * (level - 1) for key, value in START.items()}
        for item in worn(career, level, won):
            for key, value in WORN.items():
                values[value] += int(item.get(key, 0))
        values = dict(barrier_id=barrier, career=career, lv=level, **values, **skills(career, level))
        text += '\n[%d]\n' % n + ''.join('%s=%s\n' % pair for pair in values.items())
(INI / 'base_sanity_case.ini').write_text(text)
