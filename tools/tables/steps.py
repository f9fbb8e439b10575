#!/usr/bin/python3
"""Writes long tables of res/ini whose rows follow a rule: levels and stars of generals, steps of formations, experience
from training, the talent tree, and guild skills."""
import pathlib, re
INI = pathlib.Path(__file__).parents[2] / 'res/ini'


def write(name, about, rows):
    text = ['; %s. Written by tools/tables/steps.py\n' % about]
    text += ['[%d]\n' % id + ''.join('%s=%s\n' % pair for pair in row.items()) for id, row in rows.items()]
    (INI / name).write_text('\n'.join(text))


# ---------------------------------------------------------------- generals

def star_cost(star):
    """The spirits and coins that a general's star costs."""
    first_stars = ((10, 1000), (20, 3000), (40, 8000), (80, 20000), (150, 50000))
    if star <= len(first_stars):
        return first_stars[star - 1]
    further = star - len(first_stars)
    return 150 + 50 * further, 50000 + 30000 * further


def general_stars():
    for star in range(1, 16):
        spirits, coins = star_cost(star)
        yield star, dict(target_star=star, spirit_required=spirits, coin_required=coins)


write('base_general_upgrade.ini', 'Experience that a general needs to reach the level from the previous one',
    {level: dict(target_lv=level, exp_required=10 * round(5 * level**1.6)) for level in range(1, 101)})
write('base_general_upstar.ini', 'The cost of reaching a star with a general', dict(general_stars()))


# ---------------------------------------------------------------- formations

LIFE = 1  # type of attribute
FIRST_STEP_RATES = (9400, 7400, 6600, 6000, 5400, 4900, 4400, 4000, 3700)  # success rates, by level, in 1/10000
LOWEST_RATE = 1500


def formation_step(formation, attribute, enable_level, level, step):
    harder = 600 if level < 3 else 350  # by how much each step lowers the success rate
    return dict(form=formation, lv=level, pos=step, enable_lv=enable_level + 5 * (level - 1),
        attr_add=(30 if attribute == LIFE else 3) * level, strategy=10 * level + step, coin=200 * level * step,
        gold=2 * level, upgrade_rate=max(LOWEST_RATE, FIRST_STEP_RATES[level - 1] - harder * (step - 1)))


def formation_steps():
    formations = re.findall(r'\[(\d+)\]\nname=.*\nattr_type=(\d+)\nenable_lv=(\d+)',
        (INI / 'base_attform.ini').read_text())
    for formation, attribute, enable_level in formations:
        formation = int(formation)
        for level in range(1, 10):
            for step in range(1, 9):
                row = formation_step(formation, int(attribute), int(enable_level), level, step)
                yield formation * 10000 + level * 100 + step, row
        # The costs of a step are in the row of the next one, so the very last step needs another row.
        yield formation * 10000 + 1001, {**row, 'lv': 10, 'pos': 1}


write('base_attform_attack.ini',
    'Formations: eight steps for each level. The id is formation * 10000 + level * 100 + step. upgrade_rate: in 1/10000',
    dict(formation_steps()))


# ---------------------------------------------------------------- training

write('base_exercise_exp.ini', 'Experience for each second of offline training, by role level',
    {level: dict(exp=1 + level // 45) for level in range(1, 101)})


# ---------------------------------------------------------------- talents

TRUNK_BONUSES = (LIFE, 14, 5, 9, 10, 11, 12)  # types of attributes
PAGES_WITH_SKILL = 5


def talents():
    """Each page has a trunk of seven talents. Every second one has two branches. On the first five pages, the last
    talent of the trunk teaches a skill."""
    for page in range(1, 26):
        for trunk in range(1, 8):
            branches = 2 if trunk % 2 == 0 else 0
            for branch in range(branches + 1):  # 0 is the talent of the trunk
                yield page * 100 + trunk * 10 + branch, talent(page, trunk, branch)


def talent(page, trunk, branch):
    step = (page - 1) * 7 + trunk
    row = dict(level=page, trunk_value=trunk, branch_value=branch, required_lv=min(100, 15 + step // 2),
        need_coin=1000 * step + 500 * branch, need_experience=200 * step + 100 * branch)
    if trunk == 7 and page <= PAGES_WITH_SKILL:
        for career in (1, 2, 3):
            row['carrer_%d_skill' % career] = 30000 + 100 * career + page
    else:
        bonus = LIFE if branch == 1 else TRUNK_BONUSES[trunk - 1]
        row.update(ba_type=bonus, ba_value=(100 if bonus == LIFE else 10) * page)
    return row


write('base_talent.ini', 'Talents. The id is page * 100 + trunk * 10 + branch', dict(talents()))


# ---------------------------------------------------------------- guild skills

GUILD_SKILLS = (  # name, what it increases, percent for each level
    ('聚财', '战斗所得铜钱增加', 2),
    ('勤学', '战斗所得经验增加', 2),
    ('悟道', '战斗所得心得增加', 3),
    ('韬略', '武神关所得兵略增加', 3),
)


def guild_skills():
    for skill, (name, benefit, percent_per_level) in enumerate(GUILD_SKILLS, 1):
        for level in range(1, 11):
            percent = percent_per_level * level
            yield skill * 100 + level, dict(skill_id=skill, skill_name=name, skill_lv=level,
                skill_desc='研习%s：%s%d%%，管一天' % (name, benefit, percent), upgrade_required_lv=level,
                upgrade_required_wealth=5000 * level**2, study_required_donate=40 * level,
                buff_param='[%d,%d]' % (skill, percent))


write('base_guild_skill.ini', 'Levels of the guild skills. buff_param: the kind of bonus, and its size in percent',
    dict(guild_skills()))
