/** Where a customer may live: names, streets and towns that belong together. */
export interface Country {
  /**
   * The entries of countries count from 1 in the order of the list: Italy is 1, the United Kingdom
   * 7.
   */
  id: number;
  /**
   * Two capital letters, GB rather than UK for the United Kingdom. No code of countries turns up
   * again in furtherCountries.
   */
  code: string;
  name: string;
  englishName: string;
  /**
   * Dialling code as bare digits; a caller that needs '+39' or '0039' has to add the prefix.
   */
  areaCode: string;
  /**
   * In percent, not as a fraction: 22 turns a net amount of 100 into 122.
   */
  vat: number;
  /**
   * Means membership of the European Union, not the continent: the United Kingdom here, and
   * Switzerland, Norway and Ukraine in furtherCountries, are false.
   */
  european: boolean;
  /**
   * The three parts have to be taken from one tuple. The post code is text because a number would
   * lose the leading zero of '08918' and could not hold '05-552' or 'M8 8QE'.
   */
  towns: [town: string, province: string, postCode: string][];
  /**
   * Without house numbers, and nothing ties a street to one of the towns.
   */
  streets: string[];
  /**
   * Surnames, but full names in the Chinese entry, so a first name put in front suits only the
   * others. Some have apostrophes or accents, as in D'Angelo and Núñez.
   */
  people: string[];
  /**
   * Not unique across countries: Boutique stands under both Italy and France, so a word doesn't
   * tell the country.
   */
  shops: string[];
  /** Such as "{name} S.r.l." */
  company: string;
}

/**
 * Town, street, surname and company form have to come from the same entry, or an address mixes
 * countries. An added country takes the next id at the end, since a place further up would part
 * ids from positions.
 */
export const countries: Country[] = [
  {
    id: 1,
    code: 'IT',
    name: '意大利',
    englishName: 'Italy',
    areaCode: '39',
    vat: 22,
    european: true,
    towns: [
      ['Prato', 'PO', '59100'],
      ['Milano', 'MI', '20154'],
      ['Napoli', 'NA', '80142'],
      ['Bologna', 'BO', '40127'],
      ['Padova', 'PD', '35127'],
      ['Bari', 'BA', '70123'],
    ],
    streets: ["Via dell'Industria", 'Via Pistoiese', 'Viale Europa', 'Via Paolo Sarpi', "Piazza Dell'Olmo"],
    people: ["Dell'Acqua", 'Ferrari', "D'Angelo", 'Moretti', 'Rossi', 'Conti', 'Greco', 'Ricci', "Dall'Olio"],
    shops: ['Moda', 'Boutique', 'Abbigliamento', 'Confezioni', 'Maglieria'],
    company: '{name} S.r.l.',
  },
  {
    id: 2,
    code: 'ES',
    name: '西班牙',
    englishName: 'Spain',
    areaCode: '34',
    vat: 21,
    european: true,
    towns: [
      ['Madrid', 'Madrid', '28947'],
      ['Barcelona', 'Barcelona', '08918'],
      ['Valencia', 'Valencia', '46024'],
      ['Sevilla', 'Sevilla', '41020'],
    ],
    streets: ['Calle de la Industria', 'Avenida de Cobo Calleja', 'Calle Manuel Cobo', "Carrer d'Alaba"],
    people: ['García', 'Muñoz', 'Herrera', 'Núñez', 'Castillo', 'Ortega', 'Iglesias'],
    shops: ['Modas', 'Textil', 'Confecciones', 'Tienda'],
    company: '{name} S.L.',
  },
  {
    id: 3,
    code: 'DE',
    name: '德国',
    englishName: 'Germany',
    areaCode: '49',
    vat: 19,
    european: true,
    towns: [
      ['Düsseldorf', 'NRW', '40474'],
      ['Berlin', 'Berlin', '10365'],
      ['Hamburg', 'Hamburg', '22763'],
      ['Köln', 'NRW', '50825'],
    ],
    streets: ['Industriestraße', 'Danziger Straße', 'Herzbergstraße', 'Am Stadtgarten'],
    people: ['Müller', 'Schäfer', 'Weiß', 'Köhler', 'Böhm', 'Krüger', 'Vogt'],
    shops: ['Moden', 'Textilhandel', 'Strickwaren', 'Mode am Markt'],
    company: '{name} GmbH',
  },
  {
    id: 4,
    code: 'FR',
    name: '法国',
    englishName: 'France',
    areaCode: '33',
    vat: 20,
    european: true,
    towns: [
      ['Aubervilliers', 'Île-de-France', '93300'],
      ['Lyon', 'Rhône', '69007'],
      ['Marseille', 'Provence', '13015'],
    ],
    streets: ['Rue de la Haie Coq', "Avenue d'Italie", 'Boulevard Voltaire', 'Rue du Commerce'],
    people: ["L'Hermitte", 'Lefèvre', "d'Aubigné", 'Girard', 'Mercier', 'Fournier'],
    shops: ['Prêt-à-porter', 'Mode', 'Boutique', 'Tricots'],
    company: '{name} SARL',
  },
  {
    id: 5,
    code: 'PL',
    name: '波兰',
    englishName: 'Poland',
    areaCode: '48',
    vat: 23,
    european: true,
    towns: [
      ['Wólka Kosowska', 'Mazowieckie', '05-552'],
      ['Łódź', 'Łódzkie', '90-361'],
      ['Kraków', 'Małopolskie', '30-716'],
    ],
    streets: ['ul. Nadrzeczna', 'ul. Piotrkowska', 'ul. Przemysłowa'],
    people: ['Kowalski', 'Wiśniewska', 'Wójcik', 'Zieliński', 'Szymańska'],
    shops: ['Odzież', 'Moda', 'Hurtownia', 'Dziewiarstwo'],
    company: '{name} Sp. z o.o.',
  },
  {
    id: 6,
    code: 'CN',
    name: '中国',
    englishName: 'China',
    areaCode: '86',
    vat: 13,
    european: false,
    towns: [
      ['杭州', '浙江', '310000'],
      ['广州', '广东', '510000'],
      ['温州', '浙江', '325000'],
    ],
    streets: ['四季青路', '中山路', '人民路', '工业大道'],
    people: ['王丽', '陈建国', '林小燕', '周海', '黄志强', '吴敏'],
    shops: ['服饰', '时装', '针织', '贸易'],
    company: '{name}有限公司',
  },
  {
    id: 7,
    code: 'GB',
    name: '英国',
    englishName: 'United Kingdom',
    areaCode: '44',
    vat: 20,
    european: false,
    towns: [
      ['Manchester', 'Greater Manchester', 'M8 8QE'],
      ['Leicester', 'Leicestershire', 'LE5 3TF'],
      ['London', 'London', 'E1 1EJ'],
    ],
    streets: ['Cheetham Hill Road', 'Commercial Road', 'Temple Road', "King's Road"],
    people: ["O'Connor", 'Taylor', 'Hughes', 'Bennett', 'Murphy'],
    shops: ['Fashions', 'Clothing', 'Knitwear', 'Outlet'],
    company: '{name} Ltd',
  },
];

/**
 * These have no id, VAT rate, towns or names, so they can't stand in where a Country is expected.
 * The first 22 rows are members of the European Union, the last ten are not.
 */
export const furtherCountries: [
  code: string,
  name: string,
  englishName: string,
  areaCode: string,
  european: boolean,
][] = [
  ['PT', '葡萄牙', 'Portugal', '351', true],
  ['NL', '荷兰', 'Netherlands', '31', true],
  ['BE', '比利时', 'Belgium', '32', true],
  ['AT', '奥地利', 'Austria', '43', true],
  ['CZ', '捷克', 'Czechia', '420', true],
  ['HU', '匈牙利', 'Hungary', '36', true],
  ['RO', '罗马尼亚', 'Romania', '40', true],
  ['BG', '保加利亚', 'Bulgaria', '359', true],
  ['GR', '希腊', 'Greece', '30', true],
  ['HR', '克罗地亚', 'Croatia', '385', true],
  ['SI', '斯洛文尼亚', 'Slovenia', '386', true],
  ['SK', '斯洛伐克', 'Slovakia', '421', true],
  ['DK', '丹麦', 'Denmark', '45', true],
  ['SE', '瑞典', 'Sweden', '46', true],
  ['FI', '芬兰', 'Finland', '358', true],
  ['IE', '爱尔兰', 'Ireland', '353', true],
  ['LT', '立陶宛', 'Lithuania', '370', true],
  ['LV', '拉脱维亚', 'Latvia', '371', true],
  ['EE', '爱沙尼亚', 'Estonia', '372', true],
  ['MT', '马耳他', 'Malta', '356', true],
  ['CY', '塞浦路斯', 'Cyprus', '357', true],
  ['LU', '卢森堡', 'Luxembourg', '352', true],
  ['CH', '瑞士', 'Switzerland', '41', false],
  ['NO', '挪威', 'Norway', '47', false],
  ['TR', '土耳其', 'Türkiye', '90', false],
  ['UA', '乌克兰', 'Ukraine', '380', false],
  ['RU', '俄罗斯', 'Russia', '7', false],
  ['US', '美国', 'United States', '1', false],
  ['MX', '墨西哥', 'Mexico', '52', false],
  ['BR', '巴西', 'Brazil', '55', false],
  ['CI', '科特迪瓦', "Côte d'Ivoire", '225', false],
  ['MA', '摩洛哥', 'Morocco', '212', false],
];

/**
 * Plain names without ids, so a reader can tell them apart only by text or by position.
 */
export const salesmen = ['Anna Conti', '陈伟', 'Marco Villa', '林芳', 'Sofia Greco', '王磊'];

/**
 * A colour's id is its position plus one, not its no: createProducts numbers them that way and
 * productPicture reads colors[id - 1]. '003' happens to be id 3, but '101' stands at index 18 and
 * so is id 19. A new colour belongs at the end; one inserted higher up shifts the ids of those
 * after it. The group may be null or an empty text, so readers must cope with both.
 */
export const colors: [no: string, name: string, hex: string, group: string | null][] = [
  ['001', 'Black', '#1f1f22', 'Basics'],
  ['002', 'White', '#f4f3ef', 'Basics'],
  ['003', 'Navy', '#24335a', 'Basics'],
  ['004', 'Grey', '#8d9096', 'Basics'],
  ['005', 'Beige', '#d8c5a5', 'Earth'],
  ['006', 'Camel', '#b98a4e', 'Earth'],
  ['007', 'Brown', '#6a4630', 'Earth'],
  ['008', 'Khaki', '#8b8557', 'Earth'],
  ['009', 'Red', '#bf2b31', 'Bright'],
  ['010', 'Wine', '#6c1f35', 'Bright'],
  ['011', 'Orange', '#e0762f', 'Bright'],
  ['012', 'Yellow', '#efc93f', 'Bright'],
  ['013', 'Green', '#3f7d4e', 'Bright'],
  ['014', 'Mint', '#a9d8c2', 'Pastel'],
  ['015', 'Sky', '#93bfe0', 'Pastel'],
  ['016', 'Lilac', '#b7a3d0', 'Pastel'],
  ['017', 'Pink', '#eab0bd', 'Pastel'],
  ['018', 'Powder', '#e7cfc9', 'Pastel'],
  ['101', '墨绿', '#2f4f40', '秋冬'],
  ['102', '酒红', '#7b2335', '秋冬'],
  ['103', '藏青', '#1f2c4d', '秋冬'],
  ['104', '驼色', '#bb8f5c', '秋冬'],
  ['105', 'Undyed', '#e9e2d0', null],
  ['106', 'Lurex gold', '#c9a64a', ''],
  ['107', 'Old rose', '#c08081', 'Pastel'],
];
/** No longer offered, but some products still come in it. */
export const withdrawnColor = 'Old rose';

/**
 * createProducts picks one of these keys and takes the entries of lists.size whose group_name
 * equals it, so a key without matching sizes gives products without sizes and stock. It asks for
 * three to six sizes and gets fewer where the group is smaller.
 */
export const sizeGroups: Record<string, string[]> = {
  Letters: ['XS', 'S', 'M', 'L', 'XL', 'XXL', '3XL'],
  Numbers: ['36', '38', '40', '42', '44', '46', '48', '50'],
  Children: ['4A', '6A', '8A', '10A', '12A', '14A'],
  '': ['One size'],
};

/** What the company sells: the name, the class that it belongs to, and how it is drawn. */
export const garments: [name: string, letter: string, productClass: [string, string], shape: GarmentShape][] =
  [
    ['Merino pullover', 'P', ['Women', 'Knitwear'], 'pullover'],
    ['Ribbed cardigan', 'C', ['Women', 'Knitwear'], 'pullover'],
    ['Wrap dress', 'V', ['Women', 'Dresses'], 'dress'],
    ['Linen dress', 'V', ['Women', 'Dresses'], 'dress'],
    ['Pleated skirt', 'G', ['Women', 'Skirts'], 'skirt'],
    ['Basic T-shirt', 'T', ['Men', 'Shirts'], 'shirt'],
    ['Polo shirt', 'T', ['Men', 'Shirts'], 'shirt'],
    ['Chino trousers', 'N', ['Men', 'Trousers'], 'trousers'],
    ['Cargo trousers', 'N', ['Men', 'Trousers'], 'trousers'],
    ['Hooded sweatshirt', 'F', ['Children', 'Sweatshirts'], 'pullover'],
    ['Jogging trousers', 'N', ['Children', 'Trousers'], 'trousers'],
    ['Sheepskin coat', 'K', ['Women', 'Coats'], 'pullover'],
  ];

/**
 * A further shape needs its path in the outlines of productPicture, which the Record type there
 * enforces. It also becomes part of a file name in which only the letters a to z are matched, so
 * 'shirt2' would yield no picture.
 */
export type GarmentShape = 'pullover' | 'dress' | 'skirt' | 'shirt' | 'trousers';
