#pragma once
// The main window and its pages.

// ---- texts ------------------------------------------------------------------------------------------------

#define IDS_MAIN_TITLE 6042
#define IDS_NO_PRINTER 6513

// How the printer is.
#define IDS_READY 6016
#define IDS_PRINTING 6017
#define IDS_BUSY 6018
#define IDS_NEEDS_YOU 6157
#define IDS_COPYING 6315
#define IDS_SCANNING 6316
#define IDS_FAXING 6346
#define IDS_STOPPED 6363
#define IDS_IN_USE 6514
#define IDS_NO_ANSWER 6019
#define IDS_NOT_KNOWN 6246

// What it needs.
#define IDS_COVER_OPEN 6364
#define IDS_PAPER_JAM 6365
#define IDS_OUT_OF_PAPER 6366
#define IDS_TRAY_EMPTY 7022
#define IDS_REMOVE_PAPER 7023
#define IDS_CHECK_CARTRIDGES 6369
#define IDS_LOOK_AT_PRINTER 6370

// Its port, behind the printer's name.
#define IDS_PARALLEL_PORT 7035
#define IDS_SERIAL_PORT 7036
#define IDS_NETWORK_PORT 7037
#define IDS_OTHER_PORT 7038
#define IDS_USB_PORT 7039

// The paper in it. Where it cannot tell, these stand there.
#define IDS_PAPER_NOT_SENSED 6247
#define IDS_UPPER_NOT_SENSED 6534
#define IDS_LOWER_NOT_SENSED 6535
#define IDS_PAPER_0 6029
#define IDS_PAPER_1 6035
#define IDS_PAPER_2 6030
#define IDS_PAPER_3 6551
#define IDS_PAPER_4 6032
#define IDS_PAPER_5 6036
#define IDS_NO_PAPER 6555
#define IDS_UPPER_0 6518
#define IDS_UPPER_1 6530
#define IDS_UPPER_2 6520
#define IDS_UPPER_3 6522
#define IDS_UPPER_4 6524
#define IDS_UPPER_5 6532
#define IDS_UPPER_EMPTY 6556
#define IDS_LOWER_0 6519
#define IDS_LOWER_1 6531
#define IDS_LOWER_2 6521
#define IDS_LOWER_3 6523
#define IDS_LOWER_4 6525
#define IDS_LOWER_5 6533
#define IDS_LOWER_EMPTY 6557

// Cartridges.
#define IDS_BLACK_CARTRIDGE 6290
#define IDS_COLOUR_CARTRIDGE 6291
#define IDS_PHOTO_CARTRIDGE 6292
#define IDS_NO_CARTRIDGE 6328
#define IDS_WRONG_CARTRIDGE 6347
#define IDS_LARGE_BLACK_CARTRIDGE 6407
#define IDS_LARGE_COLOUR_CARTRIDGE 6408
#define IDS_ALTERNATE_CARTRIDGE 6413

// ---- pictures ---------------------------------------------------------------------------------------------

#define IDB_NO_CARTRIDGE_1 6375
#define IDB_NO_CARTRIDGE_2 6378
#define IDB_UNKNOWN_CARTRIDGE 6380
#define IDB_BLACK_CARTRIDGE 6381
#define IDB_COLOUR_CARTRIDGE 6382
#define IDB_PHOTO_CARTRIDGE 6383
#define IDB_ALTERNATE_CARTRIDGE 6384
