// Makes the style sheets fit a turned page: swaps viewport units and media conditions, lets fingers scroll, and puts it all back.
import { flipMediaCondition, turnValue } from "./rotation-rules";

type Declaration = [property: string, value: string, priority: string];

/** The rules changed since the page was turned, each with what undoes it. */
const saved = new Map<CSSRule, () => void>();

const declaration = /([-\w]+)\s*:\s*((?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*'|[^;"'])*)/g;

/**
 * The declarations that read differently on a turned page. They are read from the rule's text, because a shorthand
 * with a variable in it has no values of its own for the single properties.
 */
function turningDeclarations(style: CSSStyleDeclaration): Declaration[] {
  const found: Declaration[] = [];
  for (const [, property = ""] of style.cssText.matchAll(declaration)) {
    const value = style.getPropertyValue(property);
    if (turnValue(property, value) !== value)
      found.push([property, value, style.getPropertyPriority(property)]);
  }
  return found;
}

function swapRule(rule: CSSRule): void {
  if (rule instanceof CSSMediaRule) {
    const { media } = rule;
    const old = media.mediaText;
    const flipped = flipMediaCondition(old);
    if (flipped === old) return;
    media.mediaText = flipped;
    saved.set(rule, () => {
      media.mediaText = old;
    });
  } else if ("style" in rule) {
    const style = rule.style as CSSStyleDeclaration;
    const old = turningDeclarations(style);
    if (old.length === 0) return;
    for (const [property, value, priority] of old)
      style.setProperty(property, turnValue(property, value), priority);
    saved.set(rule, () => {
      for (const [property, value, priority] of old) style.setProperty(property, value, priority);
    });
  }
}

function swapRules(rules: CSSRuleList): void {
  for (const rule of rules) {
    if (!saved.has(rule)) swapRule(rule);
    if ("cssRules" in rule) swapRules(rule.cssRules as CSSRuleList);
  }
}

function swapSheet(sheet: CSSStyleSheet | null): void {
  let rules: CSSRuleList | undefined;
  try {
    rules = sheet?.cssRules;
  } catch {
    // A sheet from another origin keeps its rules to itself.
  }
  if (rules) swapRules(rules);
}

/** A sheet that comes while the page is turned: style elements are there at once, links when they have loaded. */
const newStyles = (): MutationObserver =>
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes)
      for (const node of addedNodes) if (node instanceof HTMLStyleElement) swapSheet(node.sheet);
  });

function linkLoaded({ target }: Event): void {
  if (target instanceof HTMLLinkElement) swapSheet(target.sheet);
}

let observer: MutationObserver | null = null;

/** Swaps the rules of every sheet, and of those that are added until restoreSheets. */
export function swapSheets(): void {
  for (const sheet of document.styleSheets) swapSheet(sheet);
  observer ??= newStyles();
  observer.observe(document, { childList: true, subtree: true });
  document.addEventListener("load", linkLoaded, true);
}

/** Gives every rule back what it said before. */
export function restoreSheets(): void {
  observer?.disconnect();
  document.removeEventListener("load", linkLoaded, true);
  for (const restore of saved.values()) {
    try {
      restore();
    } catch {
      // The others still get theirs back.
    }
  }
  saved.clear();
}
