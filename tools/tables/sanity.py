#!/usr/bin/python3
"""Writes res/ini/base_sanity_case.ini: the hero's strength at the start of each story barrier, for each career. The
player has done every task and won every earlier barrier once. The hero has the attributes of the level reached
(tests/gameserver/HeroGrowth.h), the best equipment from these victories, and all skills available at this level."""
import pathlib, re
INI = pathlib.Path(__file__).parents[2] / 'res/ini'

# The attributes of a hero at level 1, and by how much they increase with each level
AT_LEVEL_1 = dict(hp=1200, force=100, total_attack=100, total_defence=40, hit=100, dodge=50, crit=100, tenacity=50,
    accuracy=100, block=50, ap=0)
PER_LEVEL = dict(hp=190, force=2, total_attack=24, total_defence=12, hit=12, dodge=6, crit=12, tenacity=10,
    accuracy=12, block=6, ap=0)
# The columns of base_goods.ini with the attributes of equipment, and the hero's attributes that they increase
EQUIPMENT_ATTRIBUTES = dict(hp='hp', attack='total_attack', defence='total_defence', crit='crit', tenacity='tenacity',
    accuracy='accuracy', block='block', ap='ap')

OPENING_EXPERIENCE = 80  # gained in the opening fight
EXPERIENCE, GOODS = 6, 3  # types of rewards
EQUIPMENT = 81  # type of goods


def rows(name):
    sections = re.split(r'^\[(\w+)\]$', (INI / name).read_text(), flags=re.M)[1:]
    return {int(id): dict(re.findall(r'^(\w+)=(.*)$', text, re.M)) for id, text in zip(sections[::2], sections[1::2])}


LEVELS, BARRIERS, TASKS, ITEMS = (rows(name) for name in
    ('base_exp.ini', 'base_barrier.ini', 'base_task.ini', 'base_goods.ini'))


def rewards(text, kind):
    """The rewards of this kind: (number, id)."""
    return [(int(number), int(id or 0)) for type, number, id in re.findall(r'\{(\d+),(\d+)(?:,(\d+))?', text)
        if int(type) == kind]


def level_with(experience):
    level = 1
    while experience >= int(LEVELS[level]['exp']):
        experience -= int(LEVELS[level]['exp'])
        level += 1
    return level


def journey():
    """Each barrier of the main tasks, the player's level on arrival, and the barriers won before."""
    experience, won = OPENING_EXPERIENCE, []
    for task in TASKS.values():
        is_main_task = task.get('type', '0') == '0'
        if not is_main_task:
            continue
        goal = re.match(r'\{finish_barrier,(\d+)', task.get('content', ''))
        if goal:
            barrier = int(goal[1])
            level = level_with(experience)
            is_open = level >= int(BARRIERS[barrier]['enable_lv'])
            assert is_open, 'barrier %d requires a higher level than players have when they get there' % barrier
            yield barrier, level, list(won)
            won.append(barrier)
            experience += sum(number for number, _ in rewards(BARRIERS[barrier]['reward'], EXPERIENCE))
        experience += int(task['exp'])


def best_equipment(career, level, won):
    """The best equipment for each part of the body, from the rewards of the barriers in `won`."""
    best = {}
    for barrier in won:
        for key in 'first_pass_reward', 'boss_reward':
            for _, id in rewards(BARRIERS[barrier].get(key, ''), GOODS):
                item = ITEMS.get(id) or ITEMS.get(id + 10000 * career)
                if item and int(item['type']) == EQUIPMENT and int(item['level']) <= level:
                    part = int(item['subtype']) // 10
                    if part not in best or int(item['color']) > int(best[part]['color']):
                        best[part] = item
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


def hero(barrier, career, level, won):
    """A row of the table."""
    attributes = {key: value + PER_LEVEL[key] * (level - 1) for key, value in AT_LEVEL_1.items()}
    for item in best_equipment(career, level, won):
        for column, attribute in EQUIPMENT_ATTRIBUTES.items():
            attributes[attribute] += int(item.get(column, 0))
    return dict(barrier_id=barrier, career=career, lv=level, **attributes, **skills(career, level))


text = '; Written by tools/tables/sanity.py\n'
heroes = [hero(barrier, career, level, won) for barrier, level, won in journey() for career in (1, 2, 3)]
for id, row in enumerate(heroes, 1):
    text += '\n[%d]\n' % id + ''.join('%s=%s\n' % pair for pair in row.items())
(INI / 'base_sanity_case.ini').write_text(text)
