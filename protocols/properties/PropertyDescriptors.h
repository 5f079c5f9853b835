/*
 * Spells out each descriptor as a constant tag text with a name, a type and an access. The
 * functions in Properties.cpp take these apart again with the same tag parser that reads property
 * texts, and compare type and access letter by letter. The name becomes the tag under which the
 * value is stored, so changing one cuts off values already stored under it. Several constants
 * share a name and differ in type or access; they reach the same stored value.
 */
#pragma once
// Every property of the system with its value type and whether clients may write it. Clients pass the same
// texts through the public calls, so they never change.

namespace kiv::property {

// Adjacent literals are joined at compile time, so the arguments must be string literals. The tags
// Name, Type and Access are the ones that Properties.cpp looks up. Any access other than exactly
// "Writeable" counts as not writeable.
#define KIV_PROPERTY(name, type, access) \
  "<Name>" name "</Name><Type>" type "</Type><Access>" access "</Access>"

// Becomes "<Name>PinNumber</Name><Type>String</Type><Access>Writeable</Access>". As a String it
// keeps leading zeros: "0042" stays "0042", where a Long would give 42.
inline constexpr char kPinNumber[] = KIV_PROPERTY("PinNumber", "String", "Writeable");
inline constexpr char kCodePage[] = KIV_PROPERTY("CodePage", "String", "Writeable");
inline constexpr char kPcName[] = KIV_PROPERTY("PcName", "String", "Writeable");
inline constexpr char kPrinterModel[] = KIV_PROPERTY("Printer Model", "String", "ReadOnly");
inline constexpr char kTransportType[] = KIV_PROPERTY("TransportType", "String", "ReadOnly");
inline constexpr char kTransport[] = KIV_PROPERTY("Transport", "String", "ReadOnly");
inline constexpr char kDevice[] = KIV_PROPERTY("Device", "String", "ReadOnly");
inline constexpr char kSpoolerJobId[] = KIV_PROPERTY("SpoolerJobId", "Long", "Writeable");
// There is no type for yes and no; the job header carries such a value as a Long of 0 or 1.
inline constexpr char kNpaSupported[] = KIV_PROPERTY("NpaSupported", "Long", "Writeable");
inline constexpr char kQueueName[] = KIV_PROPERTY("QueueName", "String", "Writeable");
inline constexpr char kUserName[] = KIV_PROPERTY("UserName", "String", "Writeable");
inline constexpr char kJobName[] = KIV_PROPERTY("JobName", "String", "Writeable");
// The order of these constants has no effect on a property text: HostName comes before QueueName
// there, though it is declared after it.
inline constexpr char kHostName[] = KIV_PROPERTY("HostName", "String", "Writeable");
// A String despite its name, so it can be empty. An empty text read as a Long would give 0 and
// could not be told from a real 0.
inline constexpr char kQueueNumber[] = KIV_PROPERTY("QueueNumber", "String", "Writeable");
inline constexpr char kTrueEndOfJob[] = KIV_PROPERTY("TrueEndOfJob", "Long", "Writeable");
// Three bytes 01 02 0A would be stored as "01020A", six digits without separators.
inline constexpr char kNpaRevisionLevel[] = KIV_PROPERTY("NpaRevisionLevel", "ByteArray", "Writeable");
inline constexpr char kMaxWritePacketSize[] = KIV_PROPERTY("MaxWritePacketSize", "Long", "Writeable");
// ReadOnly makes setWriteableLongProperty answer 1629; setLongProperty does not look at the access
// and writes it all the same. The number is unsigned: 0x80000001 is stored as 2147483649.
inline constexpr char kHandle[] = KIV_PROPERTY("Handle", "Long", "ReadOnly");
// Devices in the persistent store are searched by this value, so entries saved under another tag
// would not be found by their port.
inline constexpr char kPortname[] = KIV_PROPERTY("Portname", "String", "Writeable");
inline constexpr char kPortType[] = KIV_PROPERTY("PortType", "String", "Writeable");
// Stored in decimal like every Long: 0x0102 appears as 258 in the text.
inline constexpr char kPid[] = KIV_PROPERTY("Pid", "Long", "ReadOnly");
inline constexpr char kVid[] = KIV_PROPERTY("Vid", "Long", "ReadOnly");
inline constexpr char kAddress[] = KIV_PROPERTY("Address", "String", "Writeable");
inline constexpr char kUnverified[] = KIV_PROPERTY("Unverified", "Long", "ReadOnly");
inline constexpr char kUsbPort[] = KIV_PROPERTY("UsbPort", "Long", "ReadOnly");
inline constexpr char kLocalIpPort[] = KIV_PROPERTY("LocalIpPort", "Long", "Writeable");
inline constexpr char kIpGateway[] = KIV_PROPERTY("IpGateway", "Long", "ReadOnly");
// Six bytes take twelve digits, and a getter needs a buffer of at least six bytes for them.
inline constexpr char kMacAddress[] = KIV_PROPERTY("MacAddress", "ByteArray", "ReadOnly");
inline constexpr char kTeojTimeoutAsap[] = KIV_PROPERTY("TeojTimeoutAsap", "Long", "Writeable");
inline constexpr char kResolveAddresses[] = KIV_PROPERTY("ResolveAddresses", "Long", "Writeable");
inline constexpr char kMaxAddress[] = KIV_PROPERTY("MaxAddress", "String", "Writeable");
inline constexpr char kMinAddress[] = KIV_PROPERTY("MinAddress", "String", "Writeable");
inline constexpr char kBeenRefined[] = KIV_PROPERTY("BeenRefined", "Long", "Writeable");
inline constexpr char kUnicast[] = KIV_PROPERTY("Unicast", "String", "Writeable");
// Shares the tag Broadcast with kBroadcast, which is a Long. Writing through one replaces what was
// written through the other.
inline constexpr char kBroadcastText[] = KIV_PROPERTY("Broadcast", "String", "Writeable");
inline constexpr char kRanges[] = KIV_PROPERTY("Ranges", "String", "Writeable");
inline constexpr char kUnverifiedAddress[] = KIV_PROPERTY("UnverifiedAddress", "String", "Writeable");
inline constexpr char kSubnets[] = KIV_PROPERTY("Subnets", "String", "Writeable");
// The same tag and type as kPortNumber, but writeable. The access belongs to the descriptor that
// is passed, not to the stored value.
inline constexpr char kWriteablePortNumber[] = KIV_PROPERTY("PortNumber", "Long", "Writeable");
inline constexpr char kPortNpaStatus[] = KIV_PROPERTY("PortNpaStatus", "ByteArray", "Writeable");
inline constexpr char kAdapterPorts[] = KIV_PROPERTY("AdapterPorts", "ByteArray", "Writeable");
inline constexpr char kNumberOfPorts[] = KIV_PROPERTY("NumberOfPorts", "Long", "Writeable");
inline constexpr char kRefiner[] = KIV_PROPERTY("Refiner", "String", "Writeable");
inline constexpr char kDiscoveryMethod[] = KIV_PROPERTY("DiscoveryMethod", "String", "Writeable");
inline constexpr char kUdpPort[] = KIV_PROPERTY("UdpPort", "Long", "Writeable");
inline constexpr char kAdapterModelName[] = KIV_PROPERTY("AdapterModelName", "String", "Writeable");
inline constexpr char kIpMaskText[] = KIV_PROPERTY("IpMask", "String", "ReadOnly");
inline constexpr char kEndpoint3MaxPacketSize[] = KIV_PROPERTY("Endpoint3MaxPacketSize", "Long", "ReadOnly");
inline constexpr char kEndpoint2MaxPacketSize[] = KIV_PROPERTY("Endpoint2MaxPacketSize", "Long", "ReadOnly");
inline constexpr char kEndpoint1MaxPacketSize[] = KIV_PROPERTY("Endpoint1MaxPacketSize", "Long", "ReadOnly");
inline constexpr char kEndpoint3DevicePathSuffix[] =
    KIV_PROPERTY("Endpoint3DevicePathSuffix", "String", "ReadOnly");
inline constexpr char kEndpoint2DevicePathSuffix[] =
    KIV_PROPERTY("Endpoint2DevicePathSuffix", "String", "ReadOnly");
inline constexpr char kEndpoint1DevicePathSuffix[] =
    KIV_PROPERTY("Endpoint1DevicePathSuffix", "String", "ReadOnly");
inline constexpr char kEndpoint3Type[] = KIV_PROPERTY("Endpoint3Type", "String", "ReadOnly");
inline constexpr char kEndpoint2Type[] = KIV_PROPERTY("Endpoint2Type", "String", "ReadOnly");
inline constexpr char kEndpoint1Type[] = KIV_PROPERTY("Endpoint1Type", "String", "ReadOnly");
// Passing this one to a writeable setter gives 1629, while kWriteablePortNumber is accepted for
// the same tag.
inline constexpr char kPortNumber[] = KIV_PROPERTY("PortNumber", "Long", "ReadOnly");
inline constexpr char kUsbName[] = KIV_PROPERTY("UsbName", "String", "ReadOnly");
inline constexpr char kWritePacketSize[] = KIV_PROPERTY("WritePacketSize", "Long", "ReadOnly");
// Not confused with ReadPacketSize: the reader compares the closing tag up to its ">".
inline constexpr char kReadPacketSize2[] = KIV_PROPERTY("ReadPacketSize2", "Long", "ReadOnly");
inline constexpr char kReadPacketSize[] = KIV_PROPERTY("ReadPacketSize", "Long", "ReadOnly");
inline constexpr char kDevicePath[] = KIV_PROPERTY("DevicePath", "String", "ReadOnly");
inline constexpr char kSerialNumber[] = KIV_PROPERTY("SerialNumber", "String", "ReadOnly");
inline constexpr char kChannelId[] = KIV_PROPERTY("ChannelId", "Long", "ReadOnly");
inline constexpr char kPortId[] = KIV_PROPERTY("PortId", "Long", "ReadOnly");
inline constexpr char kRemoteSubnets[] = KIV_PROPERTY("RemoteSubnets", "String", "Writeable");
inline constexpr char kLocalSubnet[] = KIV_PROPERTY("LocalSubnet", "Long", "Writeable");
inline constexpr char kIpDeviceAddress[] = KIV_PROPERTY("IpDeviceAddress", "String", "Writeable");
// Expects a decimal number under the tag; a mask stored through kIpMaskText has another form.
inline constexpr char kIpMask[] = KIV_PROPERTY("IpMask", "Long", "ReadOnly");
inline constexpr char kNickname[] = KIV_PROPERTY("Nickname", "String", "Writeable");
inline constexpr char kBroadcast[] = KIV_PROPERTY("Broadcast", "Long", "ReadOnly");
inline constexpr char kSubnet[] = KIV_PROPERTY("Subnet", "Long", "ReadOnly");
inline constexpr char kIpPort[] = KIV_PROPERTY("IpPort", "Long", "ReadOnly");
// Its tag is separate from IpDeviceAddress, a String, so setting one leaves the other as it was.
inline constexpr char kIpAddress[] = KIV_PROPERTY("IpAddress", "Long", "Writeable");
// A Long keeps 32 bits, so 4294967295 is the highest. A stored 4294967296 would be read as 0.
inline constexpr char kTickCount[] = KIV_PROPERTY("TickCount", "Long", "Writeable");
// As a String it is refused by getLongProperty with 1629, even when the text is "1".
inline constexpr char kSilentInstall[] = KIV_PROPERTY("SilentInstall", "String", "Writeable");
inline constexpr char kVerify[] = KIV_PROPERTY("Verify", "Long", "Writeable");

#undef KIV_PROPERTY

}  // namespace kiv::property
