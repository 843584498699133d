const PLACES = /^(?:src|srcset|poster|href|background|backgroundImage)$/;
const JUDGES = /^(?:fileAddress|linkAddress|documentAddress|styleValue)$/;
/** Functions whose result is the picture's data, not an address. */
const MAKERS = /^(?:createObjectURL|toPng|readPicture)$/;

/**
 * Lint rule: an address that code sets on an element must be a literal or come from a function that
 * checks it, because users can write addresses into their records.
 */
export default {
  meta: { type: 'problem', schema: [] },
  create(context) {
    function isJudged(node) {
      if (!node || node.type === 'Literal') return true;
      if (node.type === 'TemplateLiteral') {
        const start = node.quasis[0].value.cooked;
        return !node.expressions.length || /^(?:data:|\.?\/?assets\/)/.test(start);
      }
      if (node.type === 'CallExpression') {
        const name = node.callee.name ?? node.callee.property?.name;
        return JUDGES.test(name) || MAKERS.test(name);
      }
      if (node.type === 'AwaitExpression') return isJudged(node.argument);
      if (node.type !== 'Identifier') return false;
      const variable = context.sourceCode
        .getScope(node)
        .references.find(({ identifier }) => identifier === node)?.resolved;
      const [{ node: definition } = {}] = variable?.defs ?? [];
      return definition?.type === 'VariableDeclarator' && isJudged(definition.init);
    }

    function check(name, value) {
      if (!PLACES.test(name) || isJudged(value)) return;
      const message = 'Pass it through fileAddress, linkAddress or styleValue of own-addresses.';
      context.report({ node: value, message });
    }

    return {
      AssignmentExpression({ left, right }) {
        if (left.type === 'MemberExpression') check(left.property.name, right);
      },
      CallExpression({ callee, arguments: [first, ...rest] }) {
        const name = callee.property?.name;
        if (name === 'setAttribute' && first?.type === 'Literal') check(first.value, rest[0]);
        if (name !== 'assign' || callee.object.name !== 'Object') return;
        // The address of a script comes from the deployment's settings.
        if (first?.name === 'script') return;
        for (const { properties = [] } of rest) {
          for (const { key, value } of properties) check(key?.name, value);
        }
      },
    };
  },
};
