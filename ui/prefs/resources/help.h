/*
 * Gives names to the numbers under which the help file keeps its topics, grouped by the page or
 * menu that they explain. A number has to agree with the one in brackets at the end of a topic's
 * line in vrkbdrv.hlp, so neither side can be renumbered alone. Texts_test.cpp looks there for the
 * names that its table marks with 'H'. No two names here share a number, unlike those of the
 * controls, so a topic is known without its dialog.
 */
#pragma once
// The topics that the preferences open, as vrkbdrv.hlp has them: "Draft [3]".

// ---- quality and copies -------------------------------------------------------------------------------------

#define IDH_QUALITY_PAGE 8
// Topics are numbered without regard to rank or place: photo, normal and draft are 1 to 3, but
// best is 73 and automatic 150.
#define IDH_PHOTO 1
#define IDH_NORMAL 2
#define IDH_DRAFT 3
#define IDH_BEST 73
#define IDH_AUTOMATIC 150
#define IDH_GRAYSCALE 4
#define IDH_SHARPEN 175
#define IDH_COPIES 5
#define IDH_COLLATE 6
#define IDH_LAST_PAGE_FIRST 7
#define IDH_MEDIA 151
#define IDH_PAPERS 152

// ---- paper --------------------------------------------------------------------------------------------------

#define IDH_PAPER_PAGE 16
#define IDH_PLAIN 9
#define IDH_ENVELOPE 10
#define IDH_BANNER 11
#define IDH_BORDERLESS 153
#define IDH_SIZE 15
#define IDH_PORTRAIT 13
#define IDH_LANDSCAPE 14
#define IDH_FIRST_TRAY 109
#define IDH_SECOND_TRAY 110
#define IDH_ANY_TRAY 111
#define IDH_BOTH_TRAYS 112
#define IDH_COATED 104
#define IDH_GLOSSY 105
#define IDH_TRANSPARENCY 106
#define IDH_IRON_ON 107
#define IDH_CARD_STOCK 108
#define IDH_PHOTO_CARD 113

// A size of one's own

#define IDH_WIDTH 17
#define IDH_HEIGHT 18
#define IDH_UNITS 19

// ---- layout -------------------------------------------------------------------------------------------------

#define IDH_LAYOUT_PAGE 30
#define IDH_NORMAL_LAYOUT 21
#define IDH_PAGES_PER_SHEET 22
#define IDH_BOOKLET 23
#define IDH_BANNER_LAYOUT 24
#define IDH_POSTER 25
#define IDH_MIRROR 26
#define IDH_DUPLEX 27
#define IDH_BIND_AT_SIDE 28
#define IDH_BIND_AT_HEAD 29
#define IDH_BANNER_SIZE 993
// These fall as the pages rise, from 997 for two to 994 for eight, so no topic can be reckoned by
// adding the number of pages.
#define IDH_2_PAGES 997
#define IDH_3_PAGES 996
#define IDH_4_PAGES 995
#define IDH_8_PAGES 994
#define IDH_PAGE_BORDERS 31

// Posters

#define IDH_2_BY_2 32
#define IDH_3_BY_3 33
#define IDH_4_BY_4 34
#define IDH_CROP_MARKS 35
#define IDH_CHOOSE_SHEETS 36
#define IDH_SHEETS 41
#define IDH_SELECT_ALL 38
#define IDH_CLEAR_ALL 39

// ---- options ------------------------------------------------------------------------------------------------

#define IDH_COLOUR 71
#define IDH_NATURAL_AUTOMATICALLY 56
#define IDH_CHOOSE_COLOUR 57
#define IDH_NATURAL 58
#define IDH_VIVID 59
#define IDH_GRAY 60
#define IDH_SMOOTHING 61
#define IDH_SHARPNESS 176
#define IDH_MAXIMUM_RESOLUTION 213
#define IDH_BOOKLET_OPTIONS 115
#define IDH_BUNDLES 70
#define IDH_INSTRUCTION_SHEET 710
#define IDH_DETECTION 114

// ---- tasks and saved settings -------------------------------------------------------------------------------

#define IDH_TASKS 46
#define IDH_QUALITY_TASK 42
#define IDH_ENVELOPE_TASK 43
#define IDH_BANNER_TASK 44
#define IDH_PHOTO_PAPER 154
#define IDH_SAVING 62
#define IDH_DELETING 63
