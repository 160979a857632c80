/*
 * Builds a catalogue of invented goods by combining brands, kinds, sizes and flavours at random. A
 * range is picked first, then a kind, a brand and a size within it, so that a brand stays with its
 * own sort of goods. The running number of each goods settles its ids, its bar codes and which of
 * the rare special cases it is, while prices follow from the size. A name that was made before is
 * thrown away and drawn again.
 */
import type { Random } from '../random.ts'
import type { Goods } from './goods.ts'
import { money } from './money.ts'

/**
 * Both counts are in smallest units, and the price is for one of these. A perMiddle of 0 means
 * that there is no middle unit. In the tables below perLarge is otherwise a multiple of perMiddle,
 * so a large unit holds whole middle ones.
 */
type Spec = [text: string, perMiddle: number, perLarge: number, price: number]
/**
 * The units are exactly three characters, from smallest to largest, because createGoods takes them
 * apart character by character: 瓶提箱 gives 瓶, 提 and 箱. Flavours are separated by single spaces, so
 * none may contain one.
 */
type Kind = [smallType: string, name: string, units: string, specs: Spec[], flavours?: string]

const WATER: Spec[] = [
  ['380ml', 12, 24, 1],
  ['550ml', 12, 24, 1.5],
  ['1.5L', 6, 12, 3],
  ['5L', 2, 4, 8],
]
const DRINK: Spec[] = [
  ['250ml', 6, 24, 2.5],
  ['500ml', 5, 15, 3.5],
  ['1L', 6, 12, 6],
  ['2L', 3, 6, 8.5],
]
const SNACK: Spec[] = [
  ['35g', 10, 60, 2],
  ['68g', 10, 40, 4],
  ['118g', 6, 24, 7],
  ['大礼包 388g', 2, 8, 22],
]
const CAN: Spec[] = [
  ['245ml', 6, 24, 2.8],
  ['330ml', 6, 24, 3.2],
  ['500ml', 6, 12, 4.5],
]
const BOWL: Spec[] = [
  ['108g', 3, 12, 4.2],
  ['125g', 3, 12, 4.8],
  ['大份 168g', 3, 12, 6.5],
]
/**
 * The 5L size skips the middle unit, and with a perLarge of 1 the biggest size is sold by the
 * single piece.
 */
const JAR: Spec[] = [
  ['210g', 6, 24, 7],
  ['500ml', 6, 12, 9],
  ['1.28L', 3, 6, 18],
  ['5L', 0, 4, 62],
  ['10L 餐饮装', 0, 1, 118],
]
const LIQUID: Spec[] = [
  ['500g', 6, 24, 6],
  ['1kg', 4, 12, 11],
  ['2kg', 2, 6, 19],
  ['3kg', 0, 4, 29],
  ['15kg 餐饮装', 0, 1, 96],
]
const PAPER: Spec[] = [
  ['3层100抽', 6, 60, 2.1],
  ['3层120抽', 8, 48, 2.8],
  ['4层130抽', 10, 40, 3.6],
]
const TUBE: Spec[] = [
  ['90g', 6, 72, 4.5],
  ['120g', 6, 48, 7.2],
  ['180g', 4, 36, 11],
]

// Made-up brands; the prices are what a shop pays for the smallest unit.
const RANGE: { type: string; brands: string; kinds: Kind[] }[] = [
  {
    type: '饮料',
    brands: '山泉里 鹭岛 清源 每日鲜榨 可乐熊 小茗堂 劲能 椰乡 晨露 海峡冰茶',
    kinds: [
      ['饮用水', '饮用天然水', '瓶提箱', WATER],
      ['饮用水', '苏打水', '瓶提箱', WATER, '原味 柠檬味 白桃味 青柠薄荷味'],
      ['茶饮料', '冰红茶', '瓶提箱', DRINK, '柠檬味 蜜桃味 热带水果味'],
      ['茶饮料', '无糖乌龙茶', '瓶提箱', DRINK, '原味 桂花 炭焙'],
      ['果汁', '果汁饮料', '瓶提箱', DRINK, '鲜橙味 水蜜桃味 葡萄味 芒果味 西柚味 番石榴味'],
      ['碳酸饮料', '汽水', '罐提箱', CAN, '可乐味 柠檬味 橙味 荔枝味 沙士味'],
      ['功能饮料', '维生素运动饮料', '瓶提箱', DRINK, '原味 青柠味 蓝莓味'],
      ['植物蛋白', '生榨椰子汁', '罐提箱', CAN, '原味 低糖'],
    ],
  },
  {
    type: '乳品',
    brands: '牧云 草原晨光 优悦 小白牛 天天乳业 鲜语',
    kinds: [
      ['牛奶', '纯牛奶', '盒提箱', DRINK, '全脂 脱脂 高钙'],
      ['酸奶', '风味酸牛奶', '瓶提箱', DRINK, '原味 草莓味 黄桃燕麦 蓝莓味'],
      ['乳酸菌', '乳酸菌饮品', '瓶排箱', DRINK, '原味 芒果味 白桃味'],
      ['豆奶', '早餐豆奶', '盒提箱', DRINK, '原味 红枣味 黑芝麻味'],
    ],
  },
  {
    type: '酒类',
    brands: '鹭江 老榕树 闽南春 海礁 福窖 十里红',
    kinds: [
      ['啤酒', '啤酒', '罐提箱', CAN, '清爽 原浆 精酿白啤 纯生'],
      ['黄酒', '糯米黄酒', '瓶提箱', JAR, '三年陈 五年陈 八年陈'],
      ['果酒', '青梅果酒', '瓶提箱', DRINK, '微醺 半甜 冰萃'],
    ],
  },
  {
    type: '休闲零食',
    brands: '乐脆 好食客 馋嘴猴 老街坊 海鲜屋 田园记 渔家乐 松鼠先生 香当当',
    kinds: [
      ['膨化食品', '薯片', '包盒箱', SNACK, '原味 番茄味 烧烤味 黄瓜味 香辣蟹味 海盐芝士味'],
      ['膨化食品', '鲜虾条', '包盒箱', SNACK, '原味 香辣味 蜂蜜黄油味'],
      ['坚果炒货', '香瓜子', '包盒箱', SNACK, '五香 焦糖 山核桃味 奶油味'],
      ['坚果炒货', '鱼皮花生', '包盒箱', SNACK, '原味 海苔味 麻辣味'],
      ['肉干肉脯', '手撕牛肉干', '包盒箱', SNACK, '五香 沙嗲 香辣 黑胡椒'],
      ['海味零食', '夹心海苔', '包盒箱', SNACK, '芝麻 巴旦木 肉松'],
      ['豆制品', '手磨豆干', '包盒箱', SNACK, '五香 泡椒 麻辣 蒜香'],
      ['果冻蜜饯', '果肉果冻', '杯盒箱', SNACK, '黄桃 菠萝 荔枝 草莓'],
    ],
  },
  {
    type: '饼干糕点',
    brands: '麦香村 金麦田 小麦姐姐 甜蜜时光 南洋饼家',
    kinds: [
      ['饼干', '苏打饼干', '包盒箱', SNACK, '原味 香葱味 海苔味 奶盐味'],
      ['饼干', '夹心饼干', '包盒箱', SNACK, '巧克力味 香草味 草莓味 柠檬味'],
      ['糕点', '蛋黄派', '包盒箱', SNACK, '原味 注心巧克力'],
      ['糕点', '沙琪玛', '包盒箱', SNACK, '鸡蛋味 芝麻味 黑糖味 蔓越莓味'],
    ],
  },
  {
    type: '糖果巧克力',
    brands: '糖小匠 甜甜圈 雪山 喜多多',
    kinds: [
      ['糖果', '牛奶硬糖', '袋盒箱', SNACK, '原味 咖啡味 红豆味'],
      ['糖果', '果汁软糖', '袋盒箱', SNACK, '葡萄味 荔枝味 什锦 可乐味'],
      ['口香糖', '无糖口香糖', '瓶盒箱', SNACK, '薄荷味 西瓜味 蓝莓味'],
      ['巧克力', '榛仁巧克力', '块盒箱', SNACK, '牛奶 黑巧 72%可可'],
    ],
  },
  {
    type: '方便食品',
    brands: '灶台香 面对面 阿婆家 速食族 大碗公',
    kinds: [
      ['方便面', '桶装方便面', '桶提箱', BOWL, '红烧牛肉 老坛酸菜 鲜虾鱼板 沙茶 豚骨'],
      ['方便面', '五连包方便面', '袋提箱', BOWL, '红烧牛肉 香菇炖鸡 海鲜 番茄鸡蛋'],
      ['火腿肠', '玉米热狗肠', '根盒箱', SNACK, '原味 香辣 芝士'],
      ['自热食品', '自热米饭', '盒提箱', BOWL, '咖喱牛肉 鱼香肉丝 卤肉 广式腊味'],
    ],
  },
  {
    type: '粮油调味',
    brands: '厨邻 古井坊 闽厨 金穗 味上鲜 福满仓',
    kinds: [
      ['酱油', '酿造酱油', '瓶提箱', JAR, '生抽 老抽 特级头抽 减盐'],
      ['食醋', '陈醋', '瓶提箱', JAR, '三年陈酿 饺子醋 白米醋'],
      ['食用油', '食用植物调和油', '瓶提箱', JAR, '花生香 玉米 葵花籽'],
      ['酱料', '蒜蓉辣椒酱', '瓶提箱', JAR, '微辣 特辣 甜辣'],
    ],
  },
  {
    type: '日化纸品',
    brands: '洁云朵 净然 柔语 家家净 皓齿',
    kinds: [
      ['纸品', '抽取式面巾纸', '包提箱', PAPER, '原木 无香 乳霜'],
      ['清洁', '洗洁精', '瓶提箱', LIQUID, '柠檬 绿茶 生姜'],
      ['清洁', '洗衣液', '瓶提箱', LIQUID, '薰衣草香 除菌 婴儿'],
      ['口腔', '牙膏', '支盒箱', TUBE, '薄荷 留兰香 茶爽 抗敏'],
    ],
  },
]

/** Names come as long as suppliers like them, and a label must take it. */
const EXTRAS = [
  '（新老包装随机发货，以实物为准）',
  '（买十箱送一箱活动装，内含开盖有奖及扫码领红包）',
  '（餐饮渠道专供·冷藏后饮用风味更佳·保质期12个月）',
]

/**
 * Must match the type texts in RANGE; only goods of these types can hold several flavours under
 * one item.
 */
const MIXED_TYPES = new Set(['饮料', '休闲零食'])

/** A 13-digit bar code with its check digit. */
function barCode(number: number): string {
  // Two digits and ten padded ones make twelve, weighted 1 and 3 in turn. For 11 that is
  // 690000000011 with a sum of 6 + 27 + 1 + 3 = 37, so the check digit is 3. The outer remainder
  // turns a 10 into 0 when the sum ends in 0. A number of more than ten digits would make the code
  // too long, as padding doesn't cut.
  const digits = `69${String(number).padStart(10, '0')}`
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 3 : 1), 0)
  return digits + ((10 - (sum % 10)) % 10)
}

/**
 * Goes on until it has as many goods as asked for, so count must stay below the number of
 * different names that the tables can form, or the loop never ends. The result is in the order of
 * rising itemID.
 */
export function createGoods(random: Random, count: number): Goods[] {
  const goods: Goods[] = []
  const names = new Set<string>()
  while (goods.length < count) {
    const { type, brands, kinds } = random.pick(RANGE)
    const [smallTypeName, kind, units, specs, flavours = ''] = random.pick(kinds)
    const brandName = random.pick(brands.split(' '))
    const [spec, perMiddle, perLarge, price] = random.pick(specs)
    // Taken from the length of the list, so a rejected name leaves no gap: the next try gets the
    // same number.
    const number = goods.length + 1
    const flavour = random.pick(flavours.split(' '))
    // With every eighth number a goods may stand for all flavours of its kind. Its name then says
    // 多口味 instead of the flavour drawn, and moreCodeList numbers the flavours after the itemID:
    // number 16 has 2000161, 2000162 and so on.
    const isMixed = flavour !== '' && number % 8 === 0 && MIXED_TYPES.has(type)
    const extra = random.chance(0.02) ? random.pick(EXTRAS) : ''
    const edition = random.pick(['', '', '', '经典', '量贩装', '家庭装', '新品', '限定'])
    const itemName = `${brandName}${edition}${kind}${flavour && ` ${isMixed ? '多口味' : flavour}`} ${spec}${extra}`
    if (names.has(itemName)) continue
    names.add(itemName)

    const [invUnitName, midUnitName, largeName] = [...units] as [string, string, string]
    // The large unit is then the smallest one itself, so it takes that one's name, and both prices
    // must be the same.
    const isOneUnit = perLarge === 1
    // Varies the table price in steps of 5%: a draw of 0 gives 85% of it, a draw of 3 the price
    // itself.
    const unitPrice = money(price * (0.85 + random.int(0, 8) * 0.05))
    // A large unit costs 7% less than its pieces and is rounded to halves: 24 pieces at 1 come to
    // 22.32, which becomes 22.5.
    const salUnitPrice = Math.round(unitPrice * perLarge * 0.93 * 2) / 2
    const itemID = String(200000 + number)
    // Numbers 7, 1257 and so on.
    const isBare = number % 1250 === 7
    // Goes by the itemID, not the number: 200071 is the first that leaves 1, then every ninetieth
    // after it.
    const isNew = Number(itemID) % 90 === 1
    // Only the three selling prices become 0. The cost is worked out from salUnitPrice before
    // that, so new goods have one too.
    const priced = (price: number) => (isNew ? 0 : price)
    // Without a middle unit its name, price and bar code are all left blank or 0 together. The
    // last digit before the check digit tells the units apart, 1 for the smallest, 2 for the
    // middle and 3 for the large, so no two codes coincide.
    goods.push({
      itemID,
      itemCode: `SP${String(number).padStart(5, '0')}`,
      itemName,
      itemSpec: `${spec}×${perLarge}${invUnitName}`,
      typeName: type,
      smallTypeName,
      brandName,
      salUnitName: isOneUnit ? invUnitName : largeName,
      midUnitName: perMiddle ? midUnitName : '',
      invUnitName,
      salUnitConversion: perLarge,
      midUnitConversion: perMiddle,
      // A few are new and have no price yet.
      salUnitPrice: priced(salUnitPrice),
      midUnitPrice: priced(perMiddle ? money(unitPrice * perMiddle * 0.97) : 0),
      invUnitPrice: priced(isOneUnit ? salUnitPrice : unitPrice),
      // A few came without any.
      salBarCode: isBare ? '' : barCode(number * 10 + 3),
      midBarCode: perMiddle && !isBare ? barCode(number * 10 + 2) : '',
      invBarCode: isBare ? '' : barCode(number * 10 + 1),
      costPrice: money((salUnitPrice / perLarge) * (0.7 + random.int(0, 15) / 100)),
      moreCodeList: isMixed
        ? flavours.split(' ').map((flavorDesc, at) => ({ flavorID: `${itemID}${at + 1}`, flavorDesc }))
        : [],
      isEnabled: random.chance(0.98) ? 'Y' : 'N',
    })
  }
  return goods
}
