// The controls of the preferences' dialogs, for scripts and code alike. Many numbers mean something else in each
// dialog.

// ---- main window, 5001 --------------------------------------------------------------------------------------

#define IDC_SELECTOR 5001
// The menus that these buttons open use some of the same numbers again: 5049 is also an item of
// the task menu and of the menu of saved settings. A handler has to know which window a command
// came from.
#define IDC_TASKS 5049
#define IDC_SAVED_SETTINGS 5048
#define IDC_OPTIONS 5050
// The quality test measures its points from the top left corner of this control, so moving it
// inside the window does not disturb them, but another size or content may.
#define IDC_PAGES 5342
#define IDC_HELP_BUTTON 5210
#define IDC_EDGE 5000
#define IDC_BRAND 5002
#define IDC_QUALITY_TAB 5004
#define IDC_PAPER_TAB 5007
#define IDC_LAYOUT_TAB 5011
#define IDC_QUALITY_SUMMARY 5073
#define IDC_PAPER_SUMMARY 5074
#define IDC_LAYOUT_SUMMARY 5075
// What is summed up, each with its value behind it.
#define IDC_QUALITY_NAME 5076
// Here and in the pairs below, the value has the number after its name: 5076 and 5077, up to 5086
// and 5087. A new line needs two free numbers that follow each other.
#define IDC_QUALITY_VALUE 5077
#define IDC_MEDIA_NAME 5078
#define IDC_MEDIA_VALUE 5079
#define IDC_SIZE_NAME 5080
#define IDC_SIZE_VALUE 5081
#define IDC_ORIENTATION_NAME 5082
#define IDC_ORIENTATION_VALUE 5083
#define IDC_LAYOUT_NAME 5084
#define IDC_LAYOUT_VALUE 5085
#define IDC_DUPLEX_NAME 5086
#define IDC_DUPLEX_VALUE 5087

// ---- quality pages, 5041 and 5392 -----------------------------------------------------------------------------

#define IDC_QUALITY_HEADING 5021
#define IDC_MEDIA_HEADING 5408
#define IDC_COPIES_HEADING 5022
#define IDC_AUTOMATIC 5193
// The numbers fall as the print gets finer: draft 5017, normal 5016, photo 5015. A range from 5015
// to 5017 takes in these three, but neither automatic, 5193, nor best, 5328.
#define IDC_DRAFT 5017
#define IDC_NORMAL 5016
#define IDC_PHOTO 5015
#define IDC_BEST 5328
#define IDC_RESOLUTION 5429
#define IDC_GRAYSCALE 5020
#define IDC_SHARPEN 5417
// The pictures beside these do the same.
#define IDC_AUTOMATIC_PICTURE 5407
// No single distance leads from a button to its picture. Draft, normal and photo add 25, as 5017
// and 5042, grayscale adds 23, and best and sharpen add 1. Each pair has to be written out.
#define IDC_DRAFT_PICTURE 5042
#define IDC_NORMAL_PICTURE 5041
#define IDC_PHOTO_PICTURE 5040
#define IDC_BEST_PICTURE 5329
#define IDC_GRAYSCALE_PICTURE 5043
#define IDC_SHARPEN_PICTURE 5418
#define IDC_DETECT_MEDIA 5402
// The list of papers, 5403, has the number between the two buttons, so a range from 5402 to 5404
// is not one of buttons alone.
#define IDC_CHOOSE_MEDIA 5404
#define IDC_MEDIA 5403
#define IDC_MEDIA_LINK 5405
#define IDC_PAPERS_LINK 5406
#define IDC_COPIES_NAME 5023
#define IDC_COPIES 5025
#define IDC_COPIES_ARROWS 5026
#define IDC_COLLATE 5018
#define IDC_LAST_PAGE_FIRST 5019
#define IDC_COLLATION_PICTURE 5044
// Where lines are drawn.
#define IDC_COLUMNS_LINE 5409
#define IDC_GRAYSCALE_LINE 5410
#define IDC_SHARPEN_LINE 5427

// ---- pages of the layouts -------------------------------------------------------------------------------------

#define IDC_FRAME 5332
// The normal layout, 5070, leads to all others.
#define IDC_TO_BANNER 5320
// Mirror comes before banner by number, and borderless, 5401, stands apart from the run of 5319 to
// 5323. The order on the page cannot be read from the numbers.
#define IDC_TO_MIRROR 5319
#define IDC_TO_PAGES_PER_SHEET 5321
#define IDC_TO_POSTER 5322
#define IDC_TO_BOOKLET 5323
#define IDC_TO_BORDERLESS 5401
// Banner, 5066
#define IDC_BANNER_SIZE_NAME 5103
// The banner dialog, 5214, has the same numbers for size and paper, so a change here reaches both.
// In the dialog for a size of one's own, 5101 and 5102 are the names of width and height.
#define IDC_BANNER_SIZE 5100
#define IDC_BANNER_PICTURE 5104
#define IDC_BANNER_PAPER 5101
#define IDC_BANNER_LOADING 5102
// Booklet, 5069
#define IDC_BOOKLET_PICTURE 5065
#define IDC_BOOKLET_TEXT 5364
// Mirror image, 5326
#define IDC_MIRROR_PICTURE 5324
#define IDC_MIRROR_TEXT 5365
// Borderless, 5224
#define IDC_BORDERLESS_SIZE_NAME 5398
#define IDC_BORDERLESS_SIZE 5399
#define IDC_BORDERLESS_PICTURE 5397
#define IDC_BORDERLESS_TEXT 5400
// Several pages per sheet, 5060
#define IDC_PAGES_TEXT 5366
// For two to four pages the number is 5090 and the pages: 5092, 5093, 5094. Eight breaks the rule
// with 5095, for 5098 is the picture of four pages. The pictures are each 4 above their buttons.
#define IDC_2_PAGES 5092
#define IDC_3_PAGES 5093
#define IDC_4_PAGES 5094
#define IDC_8_PAGES 5095
#define IDC_2_PAGES_PICTURE 5096
#define IDC_3_PAGES_PICTURE 5097
#define IDC_4_PAGES_PICTURE 5098
#define IDC_8_PAGES_PICTURE 5099
#define IDC_PAGE_PICTURE 5091
// 5014 is used by five more names below: smoothing, duplex, both trays, crop marks and the
// instructions for printing both sides. It tells nothing without its dialog.
#define IDC_PAGE_BORDERS 5014

// ---- options menu, 5056 ---------------------------------------------------------------------------------------

#define IDC_COLOUR_ITEM 5058
// The items run from 5058 to 5065 but leave out 5062, which is the help of the task menu. Most of
// the run is also taken by pictures there or by buttons of the layout page.
#define IDC_BOOKLET_ITEM 5059
#define IDC_PROBLEM_ITEM 5060
#define IDC_INK_ITEM 5061
#define IDC_STATUS_ITEM 5063
#define IDC_JOB_WINDOW_ITEM 5064
#define IDC_VERSION_ITEM 5065
#define IDC_DETECTION_ITEM 5389

// Colour and sharpness, 5217
#define IDC_COLOUR_NAME 5169
#define IDC_NATURAL_AUTOMATICALLY 5170
#define IDC_CHOOSE_COLOUR 5171
#define IDC_NATURAL 5172
#define IDC_VIVID 5173
// The same number as IDC_GRAYSCALE on the quality pages, but here it stands beside natural and
// vivid.
#define IDC_GRAY 5020
#define IDC_NATURAL_TEXT 5175
// The texts are numbered the other way round than their buttons: natural is 5172 with text 5175,
// vivid 5173 with text 5174.
#define IDC_VIVID_TEXT 5174
#define IDC_GRAY_TEXT 5176
#define IDC_SMOOTHING_NAME 5168
#define IDC_SMOOTHING 5014
#define IDC_SMOOTHING_TEXT 5177
#define IDC_SHARPNESS_NAME 5422
#define IDC_SHARPNESS_TEXT 5426
#define IDC_SOFT 5424
#define IDC_SHARPNESS 5423
#define IDC_SHARP 5425
#define IDC_RESOLUTION_NAME 5420
#define IDC_MAXIMUM_RESOLUTION 5419
#define IDC_RESOLUTION_TEXT 5421
// Far below the rest and next to IDOK, 1, and IDCANCEL, 2. Windows calls the same number IDABORT,
// so a message box's answer and this button must not be handled as one.
#define IDC_COLOUR_HELP 3

// Booklet options, 5382
#define IDC_BUNDLES_NAME 5385
#define IDC_BUNDLES_TEXT 5384
#define IDC_SHEETS_NAME 5387
#define IDC_SHEETS 5178
#define IDC_INSTRUCTIONS_NAME 5383
#define IDC_INSTRUCTIONS_TEXT 5364
#define IDC_INSTRUCTION_SHEET 5381
#define IDC_BOOKLET_HELP 5380

// Paper detection, 5390
#define IDC_DETECTION_TEXT 5387
// On the quality pages 5016 is the button for normal quality.
#define IDC_DETECT 5016
#define IDC_CALIBRATION_TEXT 5391
#define IDC_CALIBRATE 5392
#define IDC_DETECTION_HELP 5393

// ---- layout page, 5043 ----------------------------------------------------------------------------------------

#define IDC_LAYOUT_HEADING 5072
#define IDC_NORMAL_LAYOUT 5063
#define IDC_BANNER 5031
// A range from 5063 to 5068 would not do for the layouts: it holds 5066, the picture of binding at
// the side, and misses banner, 5031, and borderless, 5396.
#define IDC_MIRROR 5068
#define IDC_PAGES_PER_SHEET 5064
#define IDC_POSTER 5067
#define IDC_BOOKLET 5065
#define IDC_BORDERLESS 5396
#define IDC_LAYOUT_OPTIONS 5059
#define IDC_LAYOUT_PANEL 5343
#define IDC_DUPLEX_HEADING 5331
#define IDC_DUPLEX 5014
#define IDC_BIND_AT_SIDE 5070
#define IDC_BIND_AT_HEAD 5071
#define IDC_BIND_AT_SIDE_PICTURE 5066
#define IDC_BIND_AT_HEAD_PICTURE 5069

// ---- paper pages, 5042 and 5316 -------------------------------------------------------------------------------

#define IDC_PAPER_HEADING 5028
#define IDC_PLAIN 5029
#define IDC_ENVELOPE 5030
#define IDC_SIZES 5027
#define IDC_KINDS 5289
#define IDC_SIZES_HEADING 5211
#define IDC_ORIENTATION_HEADING 5037
#define IDC_SOURCE_HEADING 5180
#define IDC_FIRST_TRAY 5181
// These two numbers also belong to the first two slots in the dialog that saves settings.
#define IDC_SECOND_TRAY 5261
#define IDC_ANY_TRAY 5262
#define IDC_BOTH_TRAYS 5014
#define IDC_PLAIN_MEDIA 5315
// The six kinds from 5310 to 5315 are numbered in another order than they are listed: glossy is
// the lowest and plain the highest. Photo cards are outside the run.
#define IDC_GLOSSY_MEDIA 5310
#define IDC_COATED_MEDIA 5314
#define IDC_TRANSPARENCY 5311
#define IDC_IRON_ON_MEDIA 5312
#define IDC_CARD_STOCK 5313
#define IDC_PHOTO_CARD 5379

// Notice about borderless paper, 5393
#define IDC_BORDERLESS_NOTICE 5414
// In the photo dialog, 5212, the same number is the choice of borderless paper.
#define IDC_NOT_AGAIN 5416

// ---- settings that do not go together, 5004 -------------------------------------------------------------------

#define IDC_CONFLICT_PICTURE 5249
#define IDC_CONFLICT_TEXT 5250
#define IDC_FIRST_SETTING 5256
#define IDC_AND 5258
#define IDC_SECOND_SETTING 5257
#define IDC_KEEP_TEXT 5251
#define IDC_CHANGES_TEXT 5255
#define IDC_KEEP_FIRST 5252
#define IDC_KEEP_SECOND 5253
#define IDC_KEEP_BOTH 5254
#define IDC_FIRST_CHANGE 5259
#define IDC_SECOND_CHANGE 5260

// ---- paper of one's own size, 5208 ----------------------------------------------------------------------------

#define IDC_SIZE_WIDTH_NAME 5101
#define IDC_SIZE_HEIGHT_NAME 5102
#define IDC_SIZE_WIDTH 5105
#define IDC_SIZE_HEIGHT 5106
// Arrows are not neighbours as the sliders are: 5304 belongs to the width and 5318 to the height,
// so one cannot be had from the other by adding 1.
#define IDC_SIZE_WIDTH_ARROWS 5304
#define IDC_SIZE_HEIGHT_ARROWS 5318
#define IDC_SIZE_WIDTH_SLIDER 5305
#define IDC_SIZE_HEIGHT_SLIDER 5306
#define IDC_UNITS 5307
#define IDC_INCHES 5308
#define IDC_MILLIMETRES 5309
#define IDC_SIZE_WARNING 5330
#define IDC_SIZE_PREVIEW 5317

// ---- envelopes, 5213 ------------------------------------------------------------------------------------------

#define IDC_TASK_PANEL 5110
#define IDC_SIZE_SPOT 5123
// The spots share their numbers with IDC_SPOT1 to IDC_SPOT3, so this one is IDC_SPOT2. Renumbering
// has to be done for both sets of names together.
#define IDC_DIRECTION_SPOT 5125
#define IDC_LOAD_SPOT 5126
#define IDC_ENVELOPE_TEXT 5147
#define IDC_ENVELOPES 5144
#define IDC_PORTRAIT 5038
#define IDC_LANDSCAPE 5039
// The pictures are numbered against their buttons: portrait is 5038 with picture 5076, landscape
// 5039 with picture 5075. In the main window these two numbers belong to the summary.
#define IDC_PORTRAIT_PICTURE 5076
#define IDC_LANDSCAPE_PICTURE 5075
#define IDC_ENVELOPE_PICTURE 5145
#define IDC_LOADING_PICTURE 5325
#define IDC_ENVELOPE_NAME 5327
#define IDC_ENVELOPE_HELP 5146

// ---- posters and several pages --------------------------------------------------------------------------------

// Options of a poster, 5057; 5298 has the same
#define IDC_2_BY_2 5087
// The number is 5085 and the sheets along one side, from 5087 for two to 5089 for four.
#define IDC_3_BY_3 5088
#define IDC_4_BY_4 5089
#define IDC_CROP_MARKS 5014
#define IDC_CHOOSE_SHEETS 5086
#define IDC_POSTER_PICTURE 5090
#define IDC_PRINTED_SHEETS 5091
// The task, 5295
#define IDC_MULTI_PAGE_SPOT 5123
#define IDC_MAKE_POSTER 5290
#define IDC_MAKE_SEVERAL_PAGES 5291
#define IDC_MAKE_NEITHER 5292
#define IDC_MAKE_POSTER_PICTURE 5293
#define IDC_MAKE_SEVERAL_PAGES_PICTURE 5294
#define IDC_MULTI_PAGE_OPTIONS 5296
// Its pages, 5298 and 5301
#define IDC_PAGE_SPOT 5125
#define IDC_TASK_CHOOSE_SHEETS 5297
#define IDC_ORIENTATION_SPOT 5126
// The dialog that deletes settings has 5284 to 5287 for its first four slots.
#define IDC_TASK_2_PAGES 5284
#define IDC_TASK_3_PAGES 5285
#define IDC_TASK_4_PAGES 5286
#define IDC_TASK_8_PAGES 5287
#define IDC_TASK_PAGE_BORDERS 5300
#define IDC_TASK_PORTRAIT_PICTURE 5302
#define IDC_TASK_LANDSCAPE_PICTURE 5303
#define IDC_ORIENTATION_PICTURE 5299
// Sheets of a poster, 5218
#define IDC_SHEETS_OF_POSTER 5217
#define IDC_SHEETS_TEXT 5182
#define IDC_LEGEND_NAME 5200
#define IDC_PRINTED_PICTURE 5202
#define IDC_PRINTED 5204
#define IDC_LEFT_OUT_PICTURE 5203
#define IDC_LEFT_OUT 5205
#define IDC_SELECT_ALL 5183
#define IDC_CLEAR_ALL 5199
#define IDC_CHOSEN_NAME 5206
#define IDC_CHOSEN 5207
#define IDC_SHEETS_HINT 5201
#define IDC_POSTER_HELP 5209
// The first ones, 5221 to 5223
#define IDC_SHEETS_2_BY_2 5218
// Each sheet has a number of its own, counted on from the first. Two by two needs 4, from 5218 to
// 5221, three by three needs 9, from 5222 to 5230, and four by four 16, from 5231 to 5246. The
// blocks touch, so none can grow or move without the next.
#define IDC_SHEETS_3_BY_3 5222
#define IDC_SHEETS_4_BY_4 5231

// ---- saved settings -------------------------------------------------------------------------------------------

// Their menu, 5053
#define IDC_SAVE_PICTURE 5057
#define IDC_SAVE_ITEM 5048
#define IDC_DELETE_PICTURE 5058
#define IDC_DELETE_ITEM 5049
#define IDC_RESTORE_TEXT 5277
#define IDC_DEFAULTS_KEY 5256
#define IDC_DEFAULTS_ITEM 5278
#define IDC_SLOT2_KEY 5257
// Slots 3 to 6 are 5342 and the slot, so 5345 to 5348, but the key of slot 2 is 5257 and does not
// fit the rule.
#define IDC_SLOT3_KEY 5345
#define IDC_SLOT4_KEY 5346
#define IDC_SLOT5_KEY 5347
#define IDC_SLOT6_KEY 5348
// The items do run on: 5277 and the slot gives 5279 for slot 2 and 5283 for slot 6, with the
// defaults in the place of slot 1.
#define IDC_SLOT2_ITEM 5279
#define IDC_SLOT3_ITEM 5280
#define IDC_SLOT4_ITEM 5281
#define IDC_SLOT5_ITEM 5282
#define IDC_SLOT6_ITEM 5283
// Save, 5219, and delete, 5220
#define IDC_SAVE_TEXT 5215
#define IDC_NAME_TEXT 5271
#define IDC_SAVE_SLOT2 5261
#define IDC_SAVE_SLOT3 5262
#define IDC_SAVE_SLOT4 5263
#define IDC_SAVE_SLOT5 5264
#define IDC_SAVE_SLOT6 5265
// A name's field is 5 above the button of its slot: slot 2 has 5261 and 5266, slot 6 has 5265 and
// 5270. The first name starts right behind the last button, so a further slot does not fit in
// between.
#define IDC_NAME2 5266
#define IDC_NAME3 5267
#define IDC_NAME4 5268
#define IDC_NAME5 5269
#define IDC_NAME6 5270
#define IDC_USED_TEXT 5344
#define IDC_SAVE_HELP 5214
#define IDC_DELETE_TEXT 5049
#define IDC_DELETE_NAME_TEXT 5278
// The number is 5282 and the slot, from 5284 for slot 2 to 5288 for slot 6.
#define IDC_DELETE_SLOT2 5284
#define IDC_DELETE_SLOT3 5285
#define IDC_DELETE_SLOT4 5286
#define IDC_DELETE_SLOT5 5287
#define IDC_DELETE_SLOT6 5288
#define IDC_DELETE_HELP 5216

// ---- task menu, 5044 ------------------------------------------------------------------------------------------

#define IDC_TASK_HEAD 5388
#define IDC_QUALITY_TASK 5049
#define IDC_PHOTO_TASK 5051
#define IDC_ENVELOPE_TASK 5052
#define IDC_BANNER_TASK 5053
#define IDC_TWO_SIDED_TASK 5054
#define IDC_MULTI_PAGE_TASK 5275
#define IDC_TASK_HELP 5062
// A picture is 6 above its item for the tasks from 5049 to 5054, as 5051 and 5057 for the photo.
// For several pages and for help it is 1 below instead: 5275 has 5274, and 5062 has 5061.
#define IDC_QUALITY_TASK_PICTURE 5055
#define IDC_PHOTO_TASK_PICTURE 5057
#define IDC_ENVELOPE_TASK_PICTURE 5058
#define IDC_BANNER_TASK_PICTURE 5059
#define IDC_TWO_SIDED_TASK_PICTURE 5060
#define IDC_MULTI_PAGE_TASK_PICTURE 5274
#define IDC_TASK_HELP_PICTURE 5061
#define IDC_SHOW_AT_START 5276
// Has no item: only a command of this number opens it.
#define IDC_SAVING_TASK 5050

// ---- dialogs of the task menu -----------------------------------------------------------------------------------

// Bands above the panel, from left to right: each dialog has three of these four.
#define IDC_SPOT1 5123
#define IDC_SPOT2 5125
#define IDC_SPOT3 5126
// The fourth band has a number between the first two, so sorting the numbers does not give the
// order from left to right.
#define IDC_SPOT4 5124

// Print quality, 5210, and saving paper and ink, 5211
#define IDC_TASK_DRAFT 5113
// Falls as the quality rises, as on the quality page, and best is again outside the run. The
// picture of better is 5114 and not 5115, which is the button IDC_CLEAN.
#define IDC_TASK_NORMAL 5112
#define IDC_TASK_BETTER 5111
#define IDC_TASK_BEST 5350
#define IDC_TASK_DRAFT_PICTURE 5117
#define IDC_TASK_NORMAL_PICTURE 5116
#define IDC_TASK_BETTER_PICTURE 5114
#define IDC_TASK_BEST_PICTURE 5351
#define IDC_FAST_TEXT 5352
#define IDC_SLOW_TEXT 5353
#define IDC_CLEAN 5115
#define IDC_ALIGN 5119
#define IDC_QUALITY_HELP_TEXT 5122
#define IDC_QUALITY_HELP 5121

#define IDC_SAVING_PAGES 5136
#define IDC_SAVING_2_PAGES 5140
// Two pages have 5140, but three go on at 5144, because 5141 to 5143 are pictures. The envelope
// dialog uses 5144 to 5146 for its list, picture and help.
#define IDC_SAVING_3_PAGES 5144
#define IDC_SAVING_4_PAGES 5145
#define IDC_SAVING_8_PAGES 5146
#define IDC_SAVING_2_PAGES_PICTURE 5139
#define IDC_SAVING_3_PAGES_PICTURE 5141
#define IDC_SAVING_4_PAGES_PICTURE 5142
#define IDC_SAVING_8_PAGES_PICTURE 5143
#define IDC_SAVING_PAGE_BORDERS 5138
#define IDC_SAVING_DIRECTION_PICTURE 5137
#define IDC_SAVING_DUPLEX 5135
#define IDC_SAVING_BIND_AT_SIDE 5132
#define IDC_SAVING_BIND_AT_HEAD 5131
#define IDC_SAVING_BIND_AT_SIDE_PICTURE 5133
#define IDC_SAVING_BIND_AT_HEAD_PICTURE 5134

// A photo, 5212
#define IDC_PHOTO_AUTOMATIC 5411
// One step off from the dialog for print quality: 5112 is normal there and better here, 5111
// better there and best here. Code for one dialog would choose the wrong quality in the other.
#define IDC_PHOTO_BETTER 5112
#define IDC_PHOTO_BEST 5111
#define IDC_PHOTO_NORMAL 5113
#define IDC_PHOTO_AUTOMATIC_PICTURE 5412
#define IDC_PHOTO_BETTER_PICTURE 5116
#define IDC_PHOTO_BEST_PICTURE 5114
#define IDC_PHOTO_NORMAL_PICTURE 5117
#define IDC_PHOTO_BORDERLESS 5416
#define IDC_PHOTO_SIZE 5415
#define IDC_SNAPSHOT_PICTURE 5143
#define IDC_PHOTO_PAPER_HELP_TEXT 5414
#define IDC_PHOTO_PAPER_HELP 5413

// A banner, 5214, whose size and paper have the numbers of page 5066
#define IDC_BANNER_TEXT 5149
// As with envelopes, portrait has the higher number of the two pictures.
#define IDC_BANNER_PORTRAIT_PICTURE 5273
#define IDC_BANNER_LANDSCAPE_PICTURE 5272
#define IDC_BANNER_HELP 5150

// Both sides, 5215, whose edges have the numbers of the layout page
#define IDC_BOTH_SIDES_TEXT 5151
#define IDC_BOTH_SIDES 5152
#define IDC_BOTH_SIDES_INSTRUCTIONS 5014
