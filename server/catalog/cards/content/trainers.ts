/** Trainer and energy cards with their Japanese and Chinese names. */
export interface OtherCard {
  /**
   * Also serves as a key: `drafts.ts` finds the shared drawing by it and, for a Supporter, seeds
   * the popularity with it. Renaming a Supporter therefore changes its price as well. Two cards in
   * `TRAINERS` and `SPECIAL_ENERGY` must not share a name, or both get the drawing of the first.
   */
  name: string;
  japanese: string;
  chinese: string;
  /**
   * Becomes the card's only subtype. "Special Energy" makes it an energy card and the other kinds
   * make it a trainer card; only a Supporter can have a popularity above 0.
   */
  kind: 'Item' | 'Supporter' | 'Stadium' | 'Pokémon Tool' | 'Special Energy';
}

/**
 * Reads a table with one card per line and gives all of them the same kind. The outer `trim`
 * removes the line breaks after the opening and before the closing backtick, which would otherwise
 * become rows without Japanese and Chinese names. Blank lines inside a table are not skipped, so
 * there must be none.
 */
const read = (kind: OtherCard['kind'], rows: string): OtherCard[] =>
  rows
    .trim()
    .split('\n')
    .map((row) => {
      // Trimming each cell removes the indentation of the row and the spaces around the bars. The
      // cast does not check the number of cells: a missing one would be undefined at run time, and
      // a fourth would be dropped. A name can't contain a bar itself.
      const [name, japanese, chinese] = row.split('|').map((text) => text.trim()) as [string, string, string];
      return { name, japanese, chinese, kind };
    });

/**
 * The order matters, since a shared drawing's number comes from the position in this list, behind
 * the eleven energy types. Tin Kettle has position 11, which gives 1011 in the first series and
 * 2011 in the second. A row put in or taken out shifts the numbers of all cards behind it, those
 * of the special energies included. Types, trainers and special energies together must stay within
 * 1000 entries, or the numbers of one series would run into those of the next.
 */
export const TRAINERS: OtherCard[] = [
  ...read(
    'Item',
    `
    Tin Kettle | ブリキのやかん | 铁皮水壶
    Patched Raincoat | つぎはぎレインコート | 补丁雨衣
    Festival Drum | 祭りの太鼓 | 祭典大鼓
    Borrowed Bicycle | 借り物の自転車 | 借来的自行车
    Cracked Compass | ひび割れコンパス | 裂纹指南针
    Weather Almanac | 天気のこよみ | 天气年鉴
    Ferry Ticket | 渡し船のきっぷ | 渡船票
    Honey Cake | はちみつケーキ | 蜂蜜蛋糕
    Copper Whistle | 銅のホイッスル | 铜哨子
    Lost Umbrella | 忘れものの傘 | 遗失的雨伞
    Tangled Kite | もつれた凧 | 缠线风筝
    Spare Batteries | 予備の電池 | 备用电池
    Signal Flare | 信号弾 | 信号弹
    Folding Boat | 折りたたみボート | 折叠小船
    Chalk Map | チョークの地図 | 粉笔地图
    Mystery Parcel | なぞの小包 | 神秘包裹
    Berry Jam | きのみジャム | 树果果酱
    Rope Ladder | なわばしご | 绳梯
    Night Lantern | 夜のランタン | 夜间提灯
    Broken Radio | こわれたラジオ | 坏掉的收音机
    Bag of Marbles | ビー玉のふくろ | 一袋弹珠
    Lucky Ticket Stub | 幸運の半券 | 幸运票根
    Snow Goggles | スノーゴーグル | 雪地护目镜
    Spring Water | わき水 | 山泉水
    Repair Crate | 修理キット箱 | 修理箱
    Message Bottle | 手紙入りのびん | 漂流瓶
    Clay Flute | 土の笛 | 陶笛
    Postcard Set | 絵はがきセット | 明信片套装
    Hidden Key | かくされたカギ | 隐藏的钥匙
    Paper Fortune | 紙うらない | 纸签占卜
    Smoke Bomb | けむり玉 | 烟雾弹
    Second Breakfast | 二度目の朝ごはん | 第二顿早餐
    Swap Shop Coupon | 交換所クーポン | 交换所优惠券
    Tuning Fork | 音叉 | 音叉
    Winter Blanket | 冬の毛布 | 冬日毛毯
    Magnet Crane | 磁石クレーン | 磁力吊车
    `,
  ),
  ...read(
    'Supporter',
    `
    Marit's Advice | マリットの助言 | 玛丽特的建议
    Old Benno | ベンノじいさん | 本诺爷爷
    Lighthouse Keeper Isa | 灯台守イサ | 灯塔守望者伊莎
    Harbour Master Okon | 港長オコン | 港务长奥孔
    The Twins of Route Nine | 九番道の双子 | 九号路的双胞胎
    Cartographer Lune | 地図師ルーネ | 制图师露妮
    Dr. Ferrand's Notes | フェラン博士のノート | 费朗博士的笔记
    Quiet Librarian | 静かな司書 | 安静的图书管理员
    Tea House Owner | 茶屋の主人 | 茶馆老板
    Tilda's Challenge | ティルダの挑戦 | 蒂尔达的挑战
    Street Musician | 流しの音楽家 | 街头音乐家
    Night Shift Nurse | 夜勤の看護師 | 夜班护士
    Captain Corvo | コルボ船長 | 科沃船长
    Market Crier | 市場の呼び込み | 市集叫卖人
    Bram the Blacksmith | 鍛冶屋ブラム | 铁匠布拉姆
    Sleepy Stationmaster | ねむそうな駅長 | 瞌睡的站长
    Yuzuki's Resolve | ユズキの決意 | 柚月的决心
    Travelling Salesman | 行商人 | 旅行商人
    Elder of the Hills | 丘の長老 | 丘陵长老
    Nadia's Plan | ナディアの作戦 | 娜迪亚的计划
    Beekeeper Anselm | 養蜂家アンセルム | 养蜂人安塞姆
    Champion Idris | チャンピオン・イドリス | 冠军伊德里斯
    Mirela's Kindness | ミレラのやさしさ | 米蕾拉的善意
    Junior Ranger Pim | 見習いレンジャー・ピム | 见习巡护员皮姆
    Rival Jonah | ライバルのジョナ | 劲敌约拿
    Costume Designer | 衣装デザイナー | 服装设计师
    Night Watch Captain | 夜警隊長 | 夜巡队长
    Professor Halloway | ハロウェイ博士 | 哈洛威博士
    Selene's Farewell | セレネの別れ | 赛琳的告别
    Guild Accountant | ギルドの会計係 | 公会会计
    `,
  ),
  ...read(
    'Stadium',
    `
    Rope Bridge | つり橋 | 吊桥
    Abandoned Greenhouse | 捨てられた温室 | 废弃温室
    Midnight Ferris Wheel | 真夜中の観覧車 | 午夜摩天轮
    Terraced Fields | 段々畑 | 梯田
    Sunken Plaza | 沈んだ広場 | 沉没广场
    Windmill Row | 風車通り | 风车街
    Frozen Waterfall | 凍った滝 | 冰冻瀑布
    Rooftop Arena | 屋上アリーナ | 屋顶竞技场
    Old Observatory | 古い天文台 | 旧天文台
    Echo Canyon | こだまの谷 | 回声峡谷
    Lantern Alley | ちょうちん横丁 | 灯笼巷
    Salt Mine | 塩の鉱山 | 盐矿
    Glass Bridge | ガラスの橋 | 玻璃桥
    Floating Market | 水上マーケット | 水上市场
    Quiet Shrine | 静かなほこら | 寂静祠堂
    `,
  ),
  ...read(
    'Pokémon Tool',
    `
    Woollen Scarf | 毛糸のマフラー | 羊毛围巾
    Brass Knuckle Guard | しんちゅうのこて | 黄铜护手
    Feather Charm | 羽かざり | 羽毛护符
    Heavy Anklet | 重いアンクレット | 沉重脚环
    Reflector Vest | 反射ベスト | 反光背心
    Straw Hat | 麦わら帽子 | 草帽
    Polished Buckler | みがいた小盾 | 抛光小盾
    Lucky Bell | 幸運のすず | 幸运铃
    Thunder Rod | かみなり棒 | 引雷棒
    Moss Cloak | こけのマント | 苔藓斗篷
    Spiked Collar | とげの首輪 | 尖刺项圈
    Warm Mittens | あったかミトン | 温暖手套
    `,
  ),
];

/** Tools of which a deck may hold a single one. */
export const ACES: OtherCard[] = read(
  'Item',
  `
  Golden Metronome | 黄金のメトロノーム | 黄金节拍器
  Crown Key | 王冠のカギ | 王冠钥匙
  Perfect Recording | 完ぺきな録音 | 完美录音
  Emperor's Kite | 皇帝の凧 | 皇帝风筝
  Bottled Thunder | びんづめの雷 | 瓶中雷电
  Last Page | 最後のページ | 最后一页
  Meteor Hammer | 隕石ハンマー | 陨石锤
  Phantom Ticket | まぼろしの切符 | 幻影车票
  `,
);

/**
 * These follow the trainers in the numbering of shared drawings. Unlike basic energies, their
 * drafts carry no energy type, and their rarity comes from the caller instead of being fixed to
 * Common.
 */
export const SPECIAL_ENERGY: OtherCard[] = read(
  'Special Energy',
  `
  Bramble Energy | いばらエネルギー | 荆棘能量
  Lantern Energy | ともしびエネルギー | 灯火能量
  Tidal Energy | 潮エネルギー | 潮汐能量
  Patchwork Energy | つぎはぎエネルギー | 拼布能量
  Echo Energy | こだまエネルギー | 回声能量
  Summit Energy | 頂上エネルギー | 顶峰能量
  Rusted Energy | さびたエネルギー | 锈蚀能量
  Twin Star Energy | 双子星エネルギー | 双星能量
  Feather Energy | 羽根エネルギー | 羽毛能量
  Gilded Energy | 金ぱくエネルギー | 镀金能量
  `,
);

/** The energy types in the order in which a set lists its cards, with their local names. */
export const TYPES = [
  ['Grass', '草', '草'],
  ['Fire', '炎', '火'],
  ['Water', '水', '水'],
  ['Lightning', '雷', '雷'],
  ['Psychic', '超', '超'],
  ['Fighting', '闘', '斗'],
  ['Darkness', '悪', '恶'],
  ['Metal', '鋼', '钢'],
  ['Fairy', 'フェアリー', '妖精'],
  ['Dragon', 'ドラゴン', '龙'],
  ['Colorless', '無色', '无色'],
] as const;
