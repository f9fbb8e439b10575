"""The monsters on maps: short names, ways to enter the fight, lines when they see the hero, and effects for bosses."""
WHO = dict(bandit=42000001, thug=42000022, flag=42000042, archer=42000005, brute=42000011, leader=42000021,
    biao=42000102, soldier=42000002, captain=42000012, lantern=42000003, redeye=42000013, mother=42000103,
    mother2=42000113, tiger=42000004, guard=42000006, monkey=42000051, drum=42000052, doll=42000053, shield=42000054,
    cook=42000055, crane=42000056, lion=42000057, snake=42000058, corpse=42000059, boar=42000061, ox=42000062,
    fox=42000063, carp=42000064, bell=42000065, umbrella=42000066, cymbals=42000067, toad=42010706, cart=42000764,
    lamp=42000718, bowman=42000007, officer=42000017, bull=42000101, barricade=42000041, pirate=42000031,
    faceless=42990204, silver=42010707, gold=42010708, villager=42000071, broom=42000072, sled=42000073, quilt=42000074,
    pedlar=42000075, rider=42000076, helper=42000077, apprentice=42000078, sleeper=42000079, noface=42000105,
    bull2=42000111, foreman=42000081, broker=42000082, snorer=42000084, taxman=42000085, aunt=42000086, candythief=42000931, sweettooth=42000932, beggar=42000933,
    sledge=42000087, bed=42000088, baiwu=42000106, first=42000083, guan=42000107, charge=42000089,
    crossbow=42000090, laowen=42000104)
# How a monster enters the fight. Monsters of later waves walk in from outside the screen, unless they have one of the
# last four words.
HOW = dict(
    AIM='attackFlag=1',                         # attacks what the hero guards, instead of the hero
    dozes='initState=1',                        # until it sees the hero
    asleep='initState=1 initStateParam=1',      # until it is hit
    stands='initState=5',                       # stands still until it is hit
    again='reviveDuration=10',                  # revives as long as another monster fights that doesn't revive
    boards='initState=2 initStateParam=1',      # jumps in from the left or right edge of the screen
    appears='initState=6',                      # suddenly becomes visible
    falls='initState=8 initStateParam=206',     # falls from the sky into a ring on the ground
    leaps='initState=9')                        # jumps down from a tree, a wall or an upper floor
FAR = {'drum', 'fox', 'archer', 'lantern', 'redeye', 'bowman'}
# What monsters say when they first see the hero: numbers of the lines inBattleDialog.N in res/ini/registry.ini
TAUNT = dict(leader=1, biao=2, captain=3, mother=4, mother2=4, officer=5, bull=6, bull2=6, faceless=15, noface=15, bandit=31, archer=32,
    brute=33, pirate=34, soldier=35, lantern=36, guard=37, bowman=38,
    foreman=41, broker=42, baiwu=43, villager=51, broom=52, sled=53, sledge=53, quilt=54, bed=54, pedlar=55,
    first=44, snorer=45, guan=46, taxman=47, aunt=48, laowen=49, rider=56, charge=56, helper=57,
    apprentice=58, sleeper=59)
# Ids of the effects that announce bosses
CARDS = dict(leader=161, biao=162, captain=163, mother=164, mother2=164, officer=165, bull=166, bull2=166, faceless=167,
    noface=167, baiwu=168, guan=169, laowen=170)
